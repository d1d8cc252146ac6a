import { type MaybeElement, useResizeObserver } from '@vueuse/core'
import { type InjectionKey, inject, onScopeDispose, provide, type Ref, ref, shallowRef, watch } from 'vue'

interface Overlay {
  element: HTMLElement
  order: number
  shift: Ref<number>
}

const BAND: InjectionKey<{ attach: (overlay: Overlay) => () => void }> = Symbol('composer-overlay-band')
const GAP = 4

/** From the composer upwards. */
export const COMPOSER_OVERLAY_ORDER = { typing: 0 } as const

/** Stacks elements above the composer. Returns their total height, which the transcript keeps free. */
export function useComposerOverlayBand(host: Readonly<Ref<HTMLElement | null>>) {
  const overlays = shallowRef<readonly Overlay[]>([])
  const height = ref(0)

  function arrange() {
    let top: number | null = null
    for (const { element, shift } of overlays.value) {
      const edge = host.value && heightAbove(element, host.value)
      shift.value = 0
      if (edge === null) continue
      const bottom = edge - element.offsetHeight
      if (top !== null) shift.value = Math.round(Math.max(0, top + GAP - bottom))
      top = Math.max(top ?? 0, edge + shift.value)
    }
    height.value = Math.round(top ?? 0)
  }

  // Re-observed on every change, which reports the sizes at once.
  useResizeObserver(
    () => [host.value, ...overlays.value.map(({ element }) => element)] satisfies MaybeElement[],
    arrange,
  )
  provide(BAND, {
    attach(overlay) {
      overlays.value = [...overlays.value, overlay].sort((a, b) => a.order - b.order)
      return () => {
        overlays.value = overlays.value.filter((other) => other !== overlay)
      }
    },
  })
  return height
}

/** Adds an element to the stack. Returns its offset above the composer. */
export function useComposerOverlayItem(element: Readonly<Ref<HTMLElement | null>>, order: number) {
  const band = inject(BAND, null)
  const shift = ref(0)
  let detach: (() => void) | undefined
  watch(
    element,
    (next) => {
      detach?.()
      detach = next ? band?.attach({ element: next, order, shift }) : undefined
    },
    { flush: 'post', immediate: true },
  )
  onScopeDispose(() => detach?.())
  return shift
}

/** Null when the element doesn't lie in the host. */
function heightAbove(element: HTMLElement, host: HTMLElement): number | null {
  let offset = 0
  let current: Element | null = element
  while (current instanceof HTMLElement && current !== host) {
    offset += current.offsetTop
    current = current.offsetParent
  }
  return current === host ? -offset : null
}
