import { onBeforeUnmount, onScopeDispose, shallowRef, watch } from 'vue'
import { createStickToBottom, type StickToBottomOptions } from './stickToBottom'

export function useStickToBottom(options: StickToBottomOptions = {}) {
  const engine = createStickToBottom(options)
  const scrollRef = shallowRef<HTMLElement | null>(null)
  const contentRef = shallowRef<HTMLElement | null>(null)
  const isAtBottom = shallowRef(options.initial !== false)
  const isNearBottom = shallowRef(false)
  const escapedFromLock = shallowRef(false)

  const stopWatching = watch([scrollRef, contentRef], ([scroll, content], _, onCleanup) => {
    if (!scroll || !content) return
    const unsubscribe = engine.onChange((state) => {
      isAtBottom.value = state.isAtBottom
      isNearBottom.value = state.isNearBottom
      escapedFromLock.value = state.escapedFromLock
    })
    engine.attach(scroll, content)
    onCleanup(() => {
      unsubscribe()
      engine.detach()
    })
  })

  onBeforeUnmount(stopWatching)
  onScopeDispose(engine.destroy)

  return {
    scrollRef,
    contentRef,
    isAtBottom,
    isNearBottom,
    escapedFromLock,
    scrollToBottom: engine.scrollToBottom,
    stopScroll: engine.stopScroll,
    corrected: engine.corrected,
    observeNextFrame: engine.observeNextFrame,
    setOptions: engine.setOptions,
  }
}
