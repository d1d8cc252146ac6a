/** CONTRIBUTING.md says what each does. */
const OPTIONS = ['as', 'update', 'updater', 'channel', 'manifest', 'debug', 'analytics', 'fail'] as const

/** Options in the address hold until the tab closes, or until they are given again, also empty. */
export function keepStartOptions() {
  for (const [name, value] of new URLSearchParams(location.search)) {
    if (OPTIONS.some((option) => option === name)) sessionStorage.setItem(`play-${name}`, value)
  }
}

export const startOption = (name: (typeof OPTIONS)[number]) => sessionStorage.getItem(`play-${name}`) ?? ''
