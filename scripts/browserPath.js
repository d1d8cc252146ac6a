import { existsSync } from 'node:fs'

const known = [
  process.env.CHROMIUM_PATH,
  // Without the browser's own interface it takes half the processor time.
  '/usr/bin/chromium-headless-shell',
  '/usr/bin/chromium',
  '/usr/bin/chromium-browser',
  '/usr/bin/google-chrome',
]

/** The installed Chromium, or undefined. */
export const browserPath = () => known.find((path) => path && existsSync(path))
