import { runtimeConfig } from '../runtime/runtimeConfig'
import type { EventProperties, Tag, TagName } from './analyticsVendors'
import { createCallQueue } from './callQueue'

interface TagEvent {
  event?: string
  params?: EventProperties
}

interface PixelEvent extends TagEvent {
  custom?: boolean
  trackOptions?: { eventID?: string }
}

export interface MarketingEvent {
  gtag?: TagEvent
  meta?: PixelEvent
}

export const tagQueues = {
  googleAnalytics: createCallQueue<Tag>(),
  gtm: createCallQueue<Tag>(),
  meta: createCallQueue<Tag>(),
}

const commandsFor =
  (name: TagName, ...prefix: unknown[]): Tag =>
  (...command) =>
    tagQueues[name].run((tag) => tag(...prefix, ...command))

/** Never throws. Commands are queued until their tag has loaded, which needs its id. */
export function useMarketingTracking() {
  const googleAnalytics = commandsFor('googleAnalytics')
  const gtm = commandsFor('gtm')
  const meta = { track: commandsFor('meta', 'track'), trackCustom: commandsFor('meta', 'trackCustom') }

  function trackGtagAndMeta({ gtag, meta: pixel }: MarketingEvent) {
    if (gtag?.event) {
      const params = { ...gtag.params, brand: runtimeConfig().BRAND }
      gtm({ ...params, event: gtag.event })
      googleAnalytics('event', gtag.event, params)
    }
    if (pixel?.event) {
      const track = pixel.custom === true ? meta.trackCustom : meta.track
      track(pixel.event, pixel.params, pixel.trackOptions)
    }
  }

  return { googleAnalytics, gtm, meta, trackGtagAndMeta }
}
