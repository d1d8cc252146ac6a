const LOOK_EVERY_MS = 3_600_000
const TAKE_OVER_LIMIT_MS = 3_000

/** Calls `onNewRelease` when a newer release is available. */
export async function followReleases(registration: ServiceWorkerRegistration, onNewRelease: () => void) {
  async function compare() {
    const { installing, active } = registration
    if (installing?.state === 'installing' || !active) return
    if (!(await isCurrentRelease())) return onNewRelease()
    // The page often loads before the new worker, which then has nothing to replace.
    // The registration may not reflect its workers' events yet.
    const waiting = [registration.waiting, registration.installing].find(
      (each) => each?.state === 'installed',
    )
    if (waiting) await startWaitingWorker(waiting)
  }
  // One at a time: a request while the waiting worker takes over would start the old one again.
  let comparison = Promise.resolve()
  const compareNow = () => (comparison = comparison.then(compare).catch(console.warn))

  const followInstallation = () => registration.installing?.addEventListener('statechange', compareNow)
  registration.addEventListener('updatefound', followInstallation)
  followInstallation()

  // Browsers check for a new worker about once a day, but a window may stay open for weeks.
  let lookedAt = Date.now()
  async function look() {
    if (document.hidden || Date.now() - lookedAt < LOOK_EVERY_MS) return
    lookedAt = Date.now()
    await registration.update().catch(console.warn)
    await compareNow()
  }
  addEventListener('focus', look)
  addEventListener('visibilitychange', look)

  await compareNow()
}

/** Activation waits until the active worker has finished its responses. */
export function startWaitingWorker(worker: ServiceWorker) {
  return new Promise((resolve) => {
    worker.addEventListener('statechange', resolve, { once: true })
    setTimeout(resolve, TAKE_OVER_LIMIT_MS)
    worker.postMessage({ type: 'SKIP_WAITING' })
  })
}

/** The worker's script lists the files of its release, whose names contain content hashes. */
async function isCurrentRelease() {
  const worker = await fetch('/sw.js', { cache: 'no-cache' })
  // During maintenance, the host may answer with a page.
  if (!worker.headers.get('content-type')?.includes('javascript'))
    throw new Error('No release to compare with')
  return (await worker.text()).includes(new URL(import.meta.url).pathname.slice(1))
}
