const LOOK_EVERY_MS = 3_600_000
const TAKE_OVER_LIMIT_MS = 3_000

/** Calls back when this page is older than the current release. */
export async function followReleases(registration: ServiceWorkerRegistration, onNewRelease: () => void) {
  async function compare() {
    const { installing, active } = registration
    if (installing?.state === 'installing' || !active) return
    if (!(await isCurrentRelease())) return onNewRelease()
    // The page comes from the network, often before its own worker does, which then has nothing to wait for.
    // The registration can lag behind its workers' events.
    const waiting = [registration.waiting, registration.installing].find(
      (each) => each?.state === 'installed',
    )
    if (waiting) await startWaitingWorker(waiting)
  }
  const compareNow = () => compare().catch(console.warn)

  const followInstallation = () => registration.installing?.addEventListener('statechange', compareNow)
  registration.addEventListener('updatefound', followInstallation)
  followInstallation()

  // Browsers look for a new worker about once a day, and a window may stay open for weeks.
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

/** It can take a while, since the active worker finishes its responses first. */
export function startWaitingWorker(worker: ServiceWorker) {
  return new Promise((resolve) => {
    worker.addEventListener('statechange', resolve, { once: true })
    setTimeout(resolve, TAKE_OVER_LIMIT_MS)
    worker.postMessage({ type: 'SKIP_WAITING' })
  })
}

/** The worker's script lists the files of its release, and this file's name holds a hash of all that it loads. */
async function isCurrentRelease() {
  const worker = await fetch('/sw.js', { cache: 'no-cache' })
  return (await worker.text()).includes(new URL(import.meta.url).pathname.slice(1))
}
