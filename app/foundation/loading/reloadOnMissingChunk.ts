import type { RouteLocationNormalized } from 'vue-router'
import { showError } from '../navigation/appError'
import type { StartStep } from '../runtime/StartStep'

const RELOAD_KEY = 'ombrix:chunk-reload'
const SAME_FAILURE_MS = 10_000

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
  router.onError((error, to) => {
    if (failures.has(error) && !hasJustReloaded(to.fullPath)) return loadAnew(to)
    console.error(error)
    showError({ statusCode: error?.statusCode ?? 500, message: String(error) })
  })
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
