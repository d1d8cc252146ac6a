const FIRST_PAUSE_MS = 1_000
const LONGEST_PAUSE_MS = 30_000

/** Loads a module, retrying until it succeeds, at the latest when the connection is back. */
export async function loadWithRetry<Module>(
  load: () => Promise<Module>,
  onMissing?: () => void,
): Promise<Module> {
  for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
    try {
      return await load()
    } catch (error) {
      console.warn(error)
      // A single failure is usually short, unless the device is offline.
      if (pause > FIRST_PAUSE_MS || !navigator.onLine) onMissing?.()
      await pauseOrConnection(pause)
    }
  }
}

const pauseOrConnection = (pause: number) =>
  new Promise<void>((resolve) => {
    const go = () => {
      clearTimeout(timer)
      removeEventListener('online', go)
      resolve()
    }
    const timer = setTimeout(go, pause)
    addEventListener('online', go)
  })
