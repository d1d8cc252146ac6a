import { useEventListener } from '@vueuse/core'
import { desktopBridge } from './desktopBridge'
import { phoneShell } from './phoneShell'
import { usePlatform } from './usePlatform'

const SAFE_SCHEMES = ['http:', 'https:', 'mailto:', 'tel:']

function isSafe(url: string) {
  try {
    return SAFE_SCHEMES.includes(new URL(url, location.href).protocol)
  } catch {
    return false
  }
}

/** In the shells, opens external links in the system browser. */
export function useExternalLinks() {
  const { isElectron, isCapacitor } = usePlatform()

  function isIntercepted(url: string) {
    if (isElectron) return desktopBridge() !== undefined
    return isCapacitor && /^https?:/i.test(url)
  }

  async function open(url: string) {
    if (!isElectron && !isCapacitor) return
    if (!isSafe(url)) {
      console.warn(`[shell] not opened, unsafe address: ${url}`)
      return
    }
    if (isElectron) await desktopBridge()?.io.openExternal(url)
    else await phoneShell()?.browser.open(url)
  }

  function onLinkClick(event: Event, url: string) {
    if (!isIntercepted(url)) return
    event.preventDefault()
    void open(url)
  }

  return { isIntercepted, open, onLinkClick }
}

/** Handles clicks on all links of the page, including those in messages. */
export function useOutsideLinks() {
  const { onLinkClick } = useExternalLinks()
  useEventListener(document, 'click', (event) => {
    const link = (event.target as Element).closest('a')
    if (!link || link.hasAttribute('download') || event.defaultPrevented) return
    if (link.target === '_blank' || link.origin !== location.origin) onLinkClick(event, link.href)
  })
}
