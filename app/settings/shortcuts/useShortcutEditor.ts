import { computed, ref, shallowRef, watch } from 'vue'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { hasBlockingConflict } from '@/foundation/shortcuts/shortcutBindings'
import type { ChordFault, ShortcutChord } from '@/foundation/shortcuts/shortcutChord'
import { type ShortcutCommand, shortcutCommandById } from '@/foundation/shortcuts/shortcutCommands'
import { useKeyboardShortcuts } from '@/foundation/shortcuts/useKeyboardShortcuts'
import { useShortcutRecorder } from './useShortcutRecorder'

/** Records a new shortcut for a command and handles conflicts. */
export function useShortcutEditor(command: ShortcutCommand) {
  const { conflictsFor, setBinding, resetBinding } = useKeyboardShortcuts()
  const haptics = useHaptics()
  const problem = ref<ChordFault | null>(null)
  /** A recorded chord with blocking conflicts, until the person decides. */
  const pendingChord = shallowRef<ShortcutChord | null>(null)

  const blockers = computed(() => {
    const conflicts = pendingChord.value ? conflictsFor(command.id, pendingChord.value) : []
    return conflicts.filter(({ severity }) => severity === 'blocking')
  })
  /** The only conflicting command, if it can be replaced. */
  const replaceable = computed(() => {
    const holder = shortcutCommandById(blockers.value[0]?.commandId ?? '')
    return blockers.value.length === 1 && holder && !holder.hidden ? holder : null
  })

  function assign(chord: ShortcutChord | null) {
    pendingChord.value = null
    haptics.select()
    setBinding(command.id, chord)
  }

  const isPrefix = !command.defaultChord.code
  const { isRecording, preview, start } = useShortcutRecorder({
    prefix: isPrefix,
    onRecord(chord, fault) {
      problem.value = fault
      if (!chord) return
      if (hasBlockingConflict(conflictsFor(command.id, chord))) pendingChord.value = chord
      else assign(chord)
    },
    onClear: () => assign(null),
  })

  // The other command may be given another chord instead.
  watch(blockers, ({ length }) => {
    if (pendingChord.value && length === 0) assign(pendingChord.value)
  })

  function dismiss() {
    problem.value = null
    pendingChord.value = null
  }

  return {
    isPrefix,
    isRecording,
    preview,
    problem,
    pendingChord,
    blockers,
    replaceable,
    dismiss,
    record() {
      dismiss()
      start()
    },
    replace() {
      if (!replaceable.value) return
      setBinding(replaceable.value.id, null)
      assign(pendingChord.value)
    },
    reset() {
      dismiss()
      resetBinding(command.id)
    },
  }
}
