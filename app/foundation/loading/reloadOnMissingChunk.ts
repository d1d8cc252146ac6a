import { promiseTimeout } from '@vueuse/core'
import { ref } from 'vue'
import { type RouteLocationNormalized, START_LOCATION } from 'vue-router'
import { showError, useAppError } from '../navigation/appError'
import type { StartStep } from '../runtime/StartStep'

const RELOAD_KEY = 'ombrix:chunk-reload'
const SAME_FAILURE_MS = 10_000
const PROBE_LIMIT_MS = 3_000
const PROBE_PAUSE_MS = 1_000

/** Counts navigations that failed for lack of a connection. */
export const unreachedPages = ref(0)

/**
 * After a deployment, an open page may request chunks that are gone. Reloading the target fetches the
 * current ones. If that doesn't help, the error page is shown.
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
      // The user has navigated elsewhere meanwhile.
      if (!failures.has(error)) return
      if (isOffline && from !== START_LOCATION) return void unreachedPages.value++
      if (isOffline) return waitOffline()
      if (!hasJustReloaded(to.fullPath)) return loadAnew(to)
    }
    console.error(error)
    showError({ statusCode: error?.statusCode ?? 500, message: String(error) })
  })
}

/** `navigator.onLine` may be true without a working connection. */
async function reachesHost() {
  if (!navigator.onLine) return false
  const probe = fetch('/', { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(PROBE_LIMIT_MS) })
  return probe.then(
    // From 502 on, only a server in front of it answers.
    ({ status }) => status < 502,
    () => false,
  )
}

/** Shows the offline page until the host answers. A reload also works in browsers that never retry a failed module. */
async function waitOffline() {
  const offline = { isOffline: true }
  showError(offline)
  do await promiseTimeout(PROBE_PAUSE_MS)
  while (useAppError().value === offline && !(await reachesHost()))
  if (useAppError().value === offline) location.reload()
}

function loadAnew({ path, fullPath }: RouteLocationNormalized) {
  // Assigning a URL that differs only in its hash wouldn't reload.
  if (path === location.pathname) location.reload()
  else location.assign(fullPath)
}

function hasJustReloaded(target: string) {
  try {
    const [path, time] = JSON.parse(sessionStorage.getItem(RELOAD_KEY) ?? '[]')
    if (path === target && Date.now() - time < SAME_FAILURE_MS) return true
    sessionStorage.setItem(RELOAD_KEY, JSON.stringify([target, Date.now()]))
    return false
  } catch {
    // Without storage, this could reload forever.
    return true
  }
}
