type Call<Library> = (library: Library) => void

/** Limits the queue if the script is blocked and never connects. */
export const MAX_QUEUED_CALLS = 100

/** Queues calls until a third-party library has loaded. Catches its errors. */
export function createCallQueue<Library>() {
  const waiting: Call<Library>[] = []
  let connected: Library | undefined

  function run(call: Call<Library>) {
    if (!connected) {
      if (waiting.length < MAX_QUEUED_CALLS) waiting.push(call)
      return
    }
    try {
      call(connected)
    } catch (error) {
      console.warn('[analytics]', error)
    }
  }

  function connect(library: Library) {
    connected = library
    for (const call of waiting.splice(0)) run(call)
  }

  function disconnect() {
    connected = undefined
  }

  return { run, connect, disconnect }
}
