import { onScopeDispose } from 'vue'
import { isEditableTarget } from '@/foundation/shortcuts/shortcutChord'
import { useKeyboardShortcuts } from '@/foundation/shortcuts/useKeyboardShortcuts'

/** Runs commands by shortcut, once per press. A command that returns false leaves the key to the page. */
export function useGlobalHotkeys(commands: Record<string, () => unknown>) {
  const { resolveEvent } = useKeyboardShortcuts()

  function onKeyDown(event: KeyboardEvent) {
    // Ignored in open menus, which trap the focus.
    if (event.repeat || event.keyCode === 229 || (event.target as Element).closest?.('[role="menu"]')) return
    const command = resolveEvent(event)
    const run = command && commands[command.id]
    if (!run || (!command.worksWhileTyping && isEditableTarget(event.target))) return
    if (run() !== false) event.preventDefault()
  }

  window.addEventListener('keydown', onKeyDown)
  onScopeDispose(() => window.removeEventListener('keydown', onKeyDown))
}
