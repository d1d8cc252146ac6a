import { useEventListener } from '@vueuse/core'
import { onScopeDispose } from 'vue'
import { useRouter } from 'vue-router'
import {
  chordFromEvent,
  digitOfCode,
  isModifierKey,
  sameModifiers,
} from '@/foundation/shortcuts/shortcutChord'
import { useKeyboardShortcuts } from '@/foundation/shortcuts/useKeyboardShortcuts'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useConversationHotkeyState } from '../dialogs/useConversationHotkeyState'

const COMMAND = 'jump-to-recent-chat'
const OVERLAY_DELAY_MS = 450

/** Holding the shortcut shows numbers beside the first conversations. A digit opens one. */
export function useJumpToRecentChatHotkey() {
  const router = useRouter()
  const { chordFor, resolveEvent } = useKeyboardShortcuts()
  const { selectedConversationId } = useSelectedConversation()
  const { hotkeyConversationIds, isHotkeyOverlayActive, conversationHotkeyRoute } =
    useConversationHotkeyState()
  let timer: ReturnType<typeof setTimeout> | undefined

  function hide() {
    clearTimeout(timer)
    timer = undefined
    isHotkeyOverlayActive.value = false
  }

  function waitToShow() {
    clearTimeout(timer)
    timer = setTimeout(() => {
      isHotkeyOverlayActive.value = true
    }, OVERLAY_DELAY_MS)
  }

  function onKeyDown(event: KeyboardEvent) {
    const chord = chordFor(COMMAND)
    if (!chord || !sameModifiers(chord, chordFromEvent(event))) return hide()
    const digit = chord.code ? 0 : digitOfCode(event.code)
    if (!isHotkeyOverlayActive.value && !digit && (!timer || !isModifierKey(event.key))) waitToShow()
    if (!digit || event.repeat || resolveEvent(event)?.id !== COMMAND) return

    const id = hotkeyConversationIds.value[digit - 1]
    if (!id) return
    event.preventDefault()
    if (id !== selectedConversationId.value)
      void router.push({ name: conversationHotkeyRoute.value, params: { id } })
  }

  function onKeyUp(event: KeyboardEvent) {
    const chord = chordFor(COMMAND)
    const held = chordFromEvent(event)
    const isHeld =
      chord &&
      (held.ctrl || !chord.ctrl) &&
      (held.alt || !chord.alt) &&
      (held.shift || !chord.shift) &&
      (held.meta || !chord.meta)
    if (!isHeld) hide()
  }

  useEventListener('keydown', onKeyDown)
  useEventListener('keyup', onKeyUp)
  useEventListener('blur', hide)
  onScopeDispose(hide)
}
