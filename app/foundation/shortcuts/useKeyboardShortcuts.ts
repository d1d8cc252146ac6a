import { computed } from 'vue'
import { usePreference } from '../preferences/preferences'
import { findConflicts, listBindings, readOverrides, withBinding, withoutBinding } from './shortcutBindings'
import { matchesEvent, type ShortcutChord } from './shortcutChord'
import type { ShortcutCommand } from './shortcutCommands'

/** Shortcuts of all commands, with the user's customisations. */
export function useKeyboardShortcuts() {
  const stored = usePreference('shortcutOverrides')
  const overrides = computed(() => readOverrides(stored.value))
  const bindings = computed(() => listBindings(overrides.value))
  const bindingFor = (id: string) => bindings.value.find((binding) => binding.id === id)

  return {
    bindings,
    visibleBindings: computed(() => bindings.value.filter(({ command }) => !command.hidden)),
    customizedCount: computed(() => Object.keys(overrides.value).length),
    bindingFor,
    chordFor: (id: string) => bindingFor(id)?.chord ?? null,
    conflictsFor: (id: string, chord: ShortcutChord) => findConflicts(bindings.value, id, chord),
    setBinding(id: string, chord: ShortcutChord | null) {
      stored.value = withBinding(overrides.value, id, chord)
    },
    resetBinding(id: string) {
      stored.value = withoutBinding(overrides.value, id)
    },
    resetAll() {
      stored.value = {}
    },
    resolveEvent: (event: KeyboardEvent): ShortcutCommand | null =>
      bindings.value.find(({ chord }) => chord && matchesEvent(chord, event))?.command ?? null,
  }
}
