import { useEventListener } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import {
  type ChordFault,
  chordFromEvent,
  hasModifier,
  isModifierKey,
  prefixChord,
  type ShortcutChord,
  validateChord,
} from '@/foundation/shortcuts/shortcutChord'

interface RecorderOptions {
  /** Records modifiers only. */
  prefix: boolean
  onRecord: (chord: ShortcutChord | null, problem: ChordFault | null) => void
  onClear: () => void
}

/** Records the next key combination. Other key handlers are blocked meanwhile. */
export function useShortcutRecorder({ prefix, onRecord, onClear }: RecorderOptions) {
  const isRecording = ref(false)
  /** The modifiers held so far. */
  const preview = shallowRef<ShortcutChord | null>(null)

  function setRecording(isOn: boolean) {
    isRecording.value = isOn
    preview.value = null
  }

  const cancel = () => setRecording(false)

  function showModifiers(event: KeyboardEvent) {
    const held = prefixChord(chordFromEvent(event))
    preview.value = hasModifier(held) ? held : null
  }

  function onKeyDown(event: KeyboardEvent) {
    event.preventDefault()
    event.stopImmediatePropagation()
    if (event.repeat || event.isComposing) return
    if (isModifierKey(event.key)) return showModifiers(event)
    if (event.key === 'Escape') return cancel()

    setRecording(false)
    const pressed = chordFromEvent(event)
    if (['Backspace', 'Delete'].includes(event.key) && !hasModifier(pressed)) return onClear()
    const chord = prefix ? prefixChord(pressed) : pressed
    const problem = validateChord(chord, { allowPrefix: prefix })
    onRecord(problem ? null : chord, problem)
  }

  function onKeyUp(event: KeyboardEvent) {
    event.stopImmediatePropagation()
    if (isModifierKey(event.key)) showModifiers(event)
  }

  const target = () => (isRecording.value ? window : null)
  useEventListener(target, 'keydown', onKeyDown, { capture: true })
  useEventListener(target, 'keyup', onKeyUp, { capture: true })
  // Not on `pointerdown`: the hint would go, and what is being pressed below it would move away.
  useEventListener(target, 'click', cancel, { capture: true })
  useEventListener(target, 'blur', cancel)

  return { isRecording, preview, start: () => setRecording(true) }
}
