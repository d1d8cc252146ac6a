/** CONTRIBUTING.md says what each does. */
const OPTIONS = ['as', 'update', 'updater', 'channel', 'manifest', 'debug', 'analytics', 'fail'] as const

/** Undefined if it is blocked. Imports nothing: the app's modules may only load once the doubles are there. */
const storage = (() => {
  try {
    return sessionStorage
  } catch {
    return undefined
  }
})()

/**
 * Keeps the options of the URL until the tab closes. A later URL overrides them; an empty value removes
 * one.
 */
export function keepStartOptions() {
  for (const [name, value] of new URLSearchParams(location.search)) {
    if (OPTIONS.some((option) => option === name)) storage?.setItem(`play-${name}`, value)
  }
}

export const startOption = (name: (typeof OPTIONS)[number]) => storage?.getItem(`play-${name}`) ?? ''
