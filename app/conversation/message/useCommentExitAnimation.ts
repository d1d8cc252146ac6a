import { onBeforeUnmount, type Ref, ref } from 'vue'
import { prefersReducedMotion } from '@/foundation/preferences/reducedMotion'
import { injectMessageActions } from './messageActions'

const COLLAPSE_MS = 240
const COLLAPSED_STYLES = ['height', 'padding-bottom', 'overflow', 'transition']

/** Collapses a deleted comment's row before deleting it. Unmounting deletes it at once. */
export function useCommentExitAnimation(row: Ref<HTMLElement | null>, messageId: () => string) {
  const actions = injectMessageActions()
  const isLeaving = ref(false)
  let commit: (() => void) | null = null
  let timer: ReturnType<typeof setTimeout> | undefined

  function leave() {
    if (isLeaving.value) return
    isLeaving.value = true
    const id = messageId()
    const conversationId = actions?.conversationId.value
    commit = () => {
      commit = null
      clearTimeout(timer)
      if (!actions?.deleteComment(id, conversationId)) comeBack()
    }

    const element = row.value
    if (!element || prefersReducedMotion()) return commit()
    element.style.height = `${element.offsetHeight}px`
    element.style.overflow = 'hidden'
    element.getBoundingClientRect()
    const easing = `${COLLAPSE_MS}ms cubic-bezier(0.4, 0, 0.2, 1)`
    element.style.transition = `height ${easing}, padding-bottom ${easing}`
    element.style.height = '0'
    element.style.paddingBottom = '0'
    timer = setTimeout(commit, COLLAPSE_MS)
  }

  function comeBack() {
    isLeaving.value = false
    for (const property of COLLAPSED_STYLES) row.value?.style.removeProperty(property)
  }

  onBeforeUnmount(() => commit?.())

  return { isLeaving, leave }
}
