import { type RouteLocationNormalizedLoaded, type Router, useRoute, useRouter } from 'vue-router'

export const decodeSegment = (segment: string): string | null => {
  try {
    return decodeURIComponent(segment) || null
  } catch {
    return null
  }
}

/** True for overlay hashes, false for anchors of the page. */
export const namesOverlay = (hash: string) => hash !== '' && !document.getElementById(hash.slice(1))

/** Opens overlays through the URL hash, without changing path and query. */
export function useOverlayHash() {
  const route: RouteLocationNormalizedLoaded = useRoute()
  const router: Router = useRouter()
  const to = (hash: string) => ({ path: route.path, query: route.query, hash })
  return {
    route,
    router,
    /** Adds a history entry. */
    pushHash: async (hash: string) => void (await router.push(to(hash))),
    replaceHash: async (hash: string) => void (await router.replace(to(hash))),
  }
}
