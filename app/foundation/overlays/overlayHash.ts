import { type RouteLocationNormalizedLoaded, type Router, useRoute, useRouter } from 'vue-router'

export const decodeSegment = (segment: string): string | null => {
  try {
    return decodeURIComponent(segment) || null
  } catch {
    return null
  }
}

/** A hash that names no section of the page opens an overlay. */
export const namesOverlay = (hash: string) => hash !== '' && !document.getElementById(hash.slice(1))

/** Overlays live in the address's hash; the page beneath, its path and its query stay. */
export function useOverlayHash() {
  const route: RouteLocationNormalizedLoaded = useRoute()
  const router: Router = useRouter()
  const to = (hash: string) => ({ path: route.path, query: route.query, hash })
  return {
    route,
    router,
    /** Adds a history entry: Back returns to what was shown before. */
    pushHash: async (hash: string) => void (await router.push(to(hash))),
    replaceHash: async (hash: string) => void (await router.replace(to(hash))),
  }
}
