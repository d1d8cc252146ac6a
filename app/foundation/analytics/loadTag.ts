import type { AnalyticsVendors, Tag, TagName } from './analyticsVendors'
import { isHiddenFromTags } from './redactSecrets'

interface Pixel extends Tag {
  queue: unknown[][]
  callMethod?: Tag
}

declare global {
  interface Window {
    dataLayer?: unknown[]
    fbq?: Pixel
    _fbq?: Pixel
  }
}

const LOADERS: Record<TagName, (id: string) => Promise<Tag>> = {
  async googleAnalytics(id) {
    // The library's own opt-out, checked before every hit, since it also reports URL changes by itself.
    Object.defineProperty(window, `ga-disable-${id}`, { get: isHiddenFromTags })
    await loadScript(`https://www.googletagmanager.com/gtag/js?id=${encodeURIComponent(id)}`)
    return function gtag() {
      // biome-ignore lint/complexity/noArguments: the tag ignores commands that are plain arrays
      pushToDataLayer(arguments)
    }
  },
  async gtm(id) {
    await loadScript(`https://www.googletagmanager.com/gtm.js?id=${encodeURIComponent(id)}`)
    return pushToDataLayer
  },
  async meta() {
    const send: Tag = (...command) => {
      if (pixel.callMethod) pixel.callMethod(...command)
      else pixel.queue.push(command)
    }
    const pixel: Pixel = Object.assign(send, {
      queue: [],
      push: send,
      loaded: true,
      version: '2.0',
      disablePushState: true,
    })
    window.fbq = pixel
    window._fbq = pixel
    await loadScript('https://connect.facebook.net/en_US/fbevents.js')
    return pixel
  },
}

export const loadTag: AnalyticsVendors['loadTag'] = (name, id) => LOADERS[name](id)

function pushToDataLayer(entry: unknown) {
  window.dataLayer ??= []
  window.dataLayer.push(entry)
}

function loadScript(src: string) {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script')
    script.src = src
    script.onload = resolve
    script.onerror = () => reject(new Error(`Could not load ${src}`))
    document.head.append(script)
  })
}
