/** The service worker's cache for code, styles and fonts. */
const CACHE_NAME = 'assets'

/** On a first visit, files load before the service worker is active, but an offline reload needs them. */
export async function cacheLoadedAssets() {
  if (navigator.serviceWorker.controller) return
  const cache = await caches.open(CACHE_NAME)

  async function keep(url: string) {
    if (!url.startsWith(`${location.origin}/assets/`) || (await cache.match(url))) return
    const response = await fetch(url)
    // The server responds to missing files with `index.html`.
    if (response.ok && !response.headers.get('content-type')?.includes('html')) await cache.put(url, response)
  }

  const observer = new PerformanceObserver((loaded) => {
    for (const { name, initiatorType } of loaded.getEntries() as PerformanceResourceTiming[]) {
      if (initiatorType !== 'fetch') keep(name).catch(console.warn)
    }
  })
  observer.observe({ type: 'resource', buffered: true })
}
