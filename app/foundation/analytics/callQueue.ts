type Call<Library> = (library: Library) => void

/** A blocked script never connects, so the queue must not grow for ever. */
export const MAX_QUEUED_CALLS = 100

/** Holds calls until an outside library is there. Whatever the library throws stays here. */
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
