import { type ShallowRef, watch } from 'vue'
import { cssDurationMs } from '@/ui/layout/cssDurationMs'

/** Animates the composer between its centred and its bottom position. */
export function useComposerGlide(foot: Readonly<ShallowRef<HTMLElement | null>>, isNewChat: () => boolean) {
  let before: DOMRect | undefined

  function glide() {
    const after = foot.value?.getBoundingClientRect()
    if (!foot.value || !before || !after || before.bottom === after.bottom) return
    const translate = [`${before.x - after.x}px ${before.bottom - after.bottom}px`, '0 0']
    const timing = { duration: cssDurationMs('--t-slow'), easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' }
    foot.value.animate({ translate }, timing)
  }

  watch(isNewChat, () => {
    before = foot.value?.getBoundingClientRect()
  })
  watch(isNewChat, glide, { flush: 'post' })
}
