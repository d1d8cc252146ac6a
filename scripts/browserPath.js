import { existsSync } from 'node:fs'

const known = [
  process.env.CHROMIUM_PATH,
  // The headless shell uses half the CPU time.
  '/usr/bin/chromium-headless-shell',
  '/usr/bin/chromium',
  '/usr/bin/chromium-browser',
  '/usr/bin/google-chrome',
]

/** The installed Chromium, or undefined. */
export const browserPath = () => known.find((path) => path && existsSync(path))
