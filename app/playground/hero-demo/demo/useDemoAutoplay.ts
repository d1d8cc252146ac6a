import { useDocumentVisibility, useIntersectionObserver } from '@vueuse/core'
import { computed, type Ref, ref, watchEffect } from 'vue'
import { useReducedMotion } from '@/foundation/preferences/reducedMotion'
import type { useDemoPlayer } from './useDemoPlayer'

interface DemoAutoplayOptions {
  root: Readonly<Ref<HTMLElement | null>>
  player: ReturnType<typeof useDemoPlayer>
  /** Otherwise the parent starts it, and the window always counts as in view. */
  autoStart: boolean
  replayAfterMs: () => number
}

/** Starts the demo at first sight, and replays it only while somebody can see it. */
export function useDemoAutoplay({ root, player, autoStart, replayAfterMs }: DemoAutoplayOptions) {
  const isInView = ref(!autoStart)
  const visibility = useDocumentVisibility()
  const isReduced = useReducedMotion()
  const isSeen = computed(() => isInView.value && visibility.value === 'visible')

  if (autoStart) {
    const onIntersection = (entries: IntersectionObserverEntry[]) => {
      isInView.value = entries.at(-1)?.isIntersecting ?? false
    }
    useIntersectionObserver(root, onIntersection, { rootMargin: '0px 0px -20% 0px' })
    watchEffect(() => isSeen.value && player.start())
  }

  watchEffect((onCleanup) => {
    if (!replayAfterMs() || !player.finished.value || !isSeen.value || isReduced.value) return
    const timer = setTimeout(player.replay, replayAfterMs())
    onCleanup(() => clearTimeout(timer))
  })
}
