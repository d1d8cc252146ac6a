import { startOption } from './startOptions'

/** Adds a call to `window.shellCalls`. Throws if it is named in `?fail=`. */
export function recordCall(name: string, ...args: unknown[]) {
  window.shellCalls ??= []
  window.shellCalls.push([name, ...args])
  if (startOption('fail').split(',').includes(name)) throw new Error(`${name} was told to fail`)
}

export function recordedCall<Args extends unknown[], Answer = undefined>(
  name: string,
  answer?: (...args: Args) => Answer | Promise<Answer>,
) {
  return async (...args: Args) => {
    recordCall(name, ...args)
    return (await answer?.(...args)) as Answer
  }
}

declare global {
  interface Window {
    shellCalls?: unknown[][]
  }
}
