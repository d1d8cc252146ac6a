import { tabStorage } from '../preferences/storage'

/** CONTRIBUTING.md says what each does. */
const OPTIONS = ['as', 'update', 'updater', 'channel', 'manifest', 'debug', 'analytics', 'fail'] as const

/**
 * Keeps the options of the URL until the tab closes. A later URL overrides them; an empty value removes
 * one.
 */
export function keepStartOptions() {
  for (const [name, value] of new URLSearchParams(location.search)) {
    if (OPTIONS.some((option) => option === name)) tabStorage.write(`play-${name}`, value)
  }
}

export const startOption = (name: (typeof OPTIONS)[number]) => tabStorage.read(`play-${name}`) ?? ''
