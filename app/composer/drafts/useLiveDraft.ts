import { useEventListener } from '@vueuse/core'
import { computed, watch } from 'vue'
import { onRepeatedNavigation } from '@/foundation/navigation/onRepeatedNavigation'
import { isProvisionalConversationId, isSameConversation } from '@/server-state/conversations/conversationIds'
import { isOwnDeletion } from '@/server-state/removal/ownDeletions'
import { useWorkspaceListQuery } from '@/server-state/workspaces/workspaceQueries'
import type { Draft } from './draftContent'
import { standInFor, windows } from './thisWindow'
import { newText, uploadsOf, useUnsentTexts } from './unsentStore'
import { isSamePlace, listedAt, NEW_CHAT, putInto, type UnsentText } from './unsentText'
import { usePagePlace } from './usePagePlace'

export type LiveDraft = ReturnType<typeof useLiveDraft>

/**
 * The text in a page's composer, saved and restored with its place: a conversation, a new one, or a sent
 * question that is being corrected. If the place is gone, the text stays and can't be sent until it is used
 * in the new one. `laboratory` is the name of the page's.
 */
export function useLiveDraft(laboratory?: string) {
  const store = useUnsentTexts()
  const pagePlace = usePagePlace(laboratory)
  const { data: workspaces } = useWorkspaceListQuery()
  watch(workspaces, (list) => list && store.rememberWorkspaceNames(list), { immediate: true })

  const composer = store.addComposer()
  // When the page has closed, its text may be gone.
  const text = computed<UnsentText>((last) => store.find(composer.id) ?? last!)
  const isPlaceGone = computed(() => text.value.kept === 'lost')
  /** Set while an unsent first question is written again. What was written after it goes along. */
  let begun: { textId: string; conversationId: string } | undefined

  const isLostWorkspace = (workspaceId: string) =>
    !laboratory &&
    workspaceId !== '' &&
    workspaces.value?.every(({ id }) => id !== workspaceId) &&
    !isOwnDeletion(workspaceId)

  /** Puts a text into the page's composer, or lets the present one stand there. What stands there is kept. */
  function take(next?: UnsentText) {
    if (!pagePlace.value) return
    const texts = store.save()
    const taken = next ? (store.find(next.id) ?? next) : text.value
    if (next) Object.assign(composer, { id: next.id, isTouched: false })
    store.put(putInto(texts, taken, pagePlace.value, windows.value))
  }

  watch(
    pagePlace,
    (next, previous) => {
      if (!next) return
      // Typed before the place was known.
      if (!previous && text.value.writtenAt) return take()
      const [from = null, to] = [previous?.conversationId, next.conversationId]
      const isSent = from === NEW_CHAT && isProvisionalConversationId(to) && !text.value.writtenAt
      if (to === NEW_CHAT) {
        // Its workspace may be known late.
        store.move({ ...next, workspaceId: '' }, next)
      } else if (isSameConversation(from, to)) {
        return store.move(previous!, next)
      } else if (isSent && composer.id === begun?.textId) {
        store.move({ ...next, conversationId: begun.conversationId }, next)
      }
      if (previous?.uid === next.uid) {
        if (from === NEW_CHAT && isLostWorkspace(previous.workspaceId))
          store.lose(({ place }) => isSamePlace(place, previous))
        // The page leaves a lost place by itself. The text stays in front of its writer.
        if (isPlaceGone.value && to === NEW_CHAT) {
          composer.place = next
          return
        }
      }
      store.open(composer, next)
    },
    { immediate: true },
  )

  /** Of several restored windows, only the visible one shows what closed ones have left. */
  function standIn() {
    if (!document.hidden) standInFor(store.all.value.map(({ windowId }) => windowId))
  }
  watch(pagePlace, standIn, { immediate: true })
  useEventListener(document, 'visibilitychange', standIn)

  // "New chat" in a new chat doesn't change the page.
  onRepeatedNavigation((to) => {
    if (!to.params.id && isPlaceGone.value && pagePlace.value) store.open(composer, pagePlace.value)
  })

  const part = <Name extends 'json' | 'files'>(name: Name) =>
    computed<Draft[Name]>({
      get: () => text.value[name],
      set: (value) => store.write(composer, { [name]: value }),
    })

  return {
    liveDraft: part('json'),
    liveFiles: part('files'),
    isAsking: computed({
      get: () => !text.value.isComment,
      set: (isAsking) => store.write(composer, { isComment: !isAsking }),
    }),
    draftId: computed(() => uploadsOf(text.value)),
    /** The text may not be sent before its writer uses it in the page's new place. */
    isPlaceGone,
    take,
    /** While false, no other text may take the composer by itself. */
    isUntouched: () => !composer.isTouched,
    /** The sent question whose correction stands in the composer. */
    correctedMessageId: computed(() => (!text.value.kept && text.value.place.messageId) || null),
    /** The texts that wait beside the composer. */
    listed: computed(() =>
      pagePlace.value ? listedAt(store.all.value, pagePlace.value, text.value, windows.value) : [],
    ),
    /** The corrections that wait in the conversation, except other windows', the latest first. */
    corrections: computed(() =>
      store.all.value.filter(
        ({ place, kept, windowId }) =>
          !kept &&
          windows.value.includes(windowId) &&
          place.messageId &&
          place.conversationId === pagePlace.value?.conversationId,
      ),
    ),
    /** `begunId` is the conversation of an unsent first question. */
    put(draft: Draft, begunId?: string): boolean {
      if (!pagePlace.value) return false
      const written = { ...newText(pagePlace.value, draft), writtenAt: Date.now() }
      if (begunId) begun = { textId: written.id, conversationId: begunId }
      take(written)
      return true
    },
    /** Opens the correction of a sent question, which begins with the question itself. */
    openCorrection(messageId: string, question: Draft) {
      if (pagePlace.value) store.open(composer, { ...pagePlace.value, messageId }, question)
    },
    /** The correction waits with its question, unless it is deleted. */
    closeCorrection({ isDeleted = false } = {}) {
      if (!pagePlace.value || isPlaceGone.value) return
      const { id, place } = text.value
      // While it is open, since the composer stores its files as they are dropped.
      if (isDeleted && place.messageId) store.remove((other) => other.id === id)
      store.open(composer, pagePlace.value)
    },
  }
}
