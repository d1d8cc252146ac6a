import { onMounted, onUnmounted, type ShallowRef, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'

const offsetsByPath = new Map<string, number>()

/**
 * Gives a layout's scroll container the document's behaviour: fragments, scroll restoration and keyboard
 * scrolling.
 */
export function usePageScroll(box: Readonly<ShallowRef<HTMLElement | null>>) {
  const route = useRoute()

  const stopRemembering = useRouter().beforeEach((_, from) => {
    offsetsByPath.set(from.path, box.value?.scrollTop ?? 0)
  })
  onUnmounted(stopRemembering)

  function showFragment() {
    if (route.hash) document.getElementById(route.hash.slice(1))?.scrollIntoView()
  }

  function openPage() {
    if (!box.value) return
    const cameBack = Boolean(history.state?.forward)
    box.value.scrollTop = cameBack ? (offsetsByPath.get(route.path) ?? 0) : 0
    showFragment()
    const focused = document.activeElement
    if (focused === document.body || focused?.closest('footer')) box.value.focus({ preventScroll: true })
  }

  onMounted(openPage)
  // A path that only opens an overlay shows the same page.
  watch(() => (route.meta.overlayInPath ? route.name : route.path), openPage, { flush: 'post' })
  watch(() => route.hash, showFragment, { flush: 'post' })
}
