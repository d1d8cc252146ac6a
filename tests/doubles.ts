import type { Page } from '@playwright/test'

/** The arguments of each call of this name that the doubles have recorded since the page loaded. */
export const callsOf = (page: Page, name: string) =>
  page.evaluate(
    (wanted) =>
      (window.shellCalls ?? []).filter(([called]) => called === wanted).map((call) => call.slice(1)),
    name,
  )

/** Makes the doubles' calls of these names fail from now on, and no others. */
export const failCalls = (page: Page, ...names: string[]) =>
  page.evaluate((list) => sessionStorage.setItem('play-fail', list), names.join(','))
