import type { Directive } from 'vue'
import type { MarketingEvent } from './useMarketingTracking'

type ClickTrackValue = MarketingEvent & { onClick?: (event: MouseEvent) => unknown }

const listeners = new WeakMap<HTMLElement, AbortController>()

/** `v-click-track="{ onClick, gtag, meta }"`: reports a click to the marketing tags once it is handled. */
export const clickTrackDirective: Directive<HTMLElement, ClickTrackValue | undefined> = {
  mounted(element, { value }) {
    if (!value?.onClick) return
    const listener = new AbortController()
    listeners.set(element, listener)
    const onClick = async (event: MouseEvent) => {
      await value.onClick?.(event)
      const tracking = await import('./useMarketingTracking').catch(() => undefined)
      tracking?.useMarketingTracking().trackGtagAndMeta(value)
    }
    element.addEventListener('click', onClick, { signal: listener.signal })
  },
  unmounted: (element) => listeners.get(element)?.abort(),
}
