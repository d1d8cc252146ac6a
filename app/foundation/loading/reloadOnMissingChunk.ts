import { ref } from 'vue'
import { type RouteLocationNormalized, START_LOCATION } from 'vue-router'
import { showError } from '../navigation/appError'
import type { StartStep } from '../runtime/StartStep'

const RELOAD_KEY = 'ombrix:chunk-reload'
const SAME_FAILURE_MS = 10_000
const PROBE_LIMIT_MS = 3_000

/** How often a page couldn't be opened for want of a connection. */
export const unreachedPages = ref(0)

/**
 * After a deployment, an open page asks for code that is gone. Loading the target anew fetches the current code;
 * code that stays missing, like everything else that stops a navigation, ends on the error page.
 */
export const reloadOnMissingChunk: StartStep = ({ router }) => {
  const failures = new Set<unknown>()
  router.beforeEach(() => failures.clear())
  window.addEventListener(
    'vite:preloadError',
    (event) => void failures.add((event as Event & { payload: unknown }).payload),
  )
  router.onError(async (error, to, from) => {
    if (failures.has(error)) {
      const isOffline = !(await reachesHost())
      // Somebody who has gone elsewhere meanwhile stays there.
      if (!failures.has(error)) return
      if (isOffline && from !== START_LOCATION) return void unreachedPages.value++
      if (isOffline) return showError({ isOffline })
      if (!hasJustReloaded(to.fullPath)) return loadAnew(to)
    }
    console.error(error)
    showError({ statusCode: error?.statusCode ?? 500, message: String(error) })
  })
}

/** A browser may call itself online when nothing gets through. */
async function reachesHost() {
  if (!navigator.onLine) return false
  const probe = fetch('/', { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(PROBE_LIMIT_MS) })
  return probe.then(
    () => true,
    () => false,
  )
}

function loadAnew({ path, fullPath }: RouteLocationNormalized) {
  // An address that differs from the current one in its hash alone would load nothing.
  if (path === location.pathname) location.reload()
  else location.assign(fullPath)
}

function hasJustReloaded(target: string) {
  try {
    const [path, time] = JSON.parse(sessionStorage.getItem(RELOAD_KEY) ?? '[]')
    sessionStorage.setItem(RELOAD_KEY, JSON.stringify([target, Date.now()]))
    return path === target && Date.now() - time < SAME_FAILURE_MS
  } catch {
    // Without a memory, one reload could become many.
    return true
  }
}
