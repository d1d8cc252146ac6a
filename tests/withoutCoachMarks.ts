/**
 * A browser's storage state in which no lesson and no tip opens: for tests and measurements of something else.
 * `browser.newContext({ storageState: withoutCoachMarks('http://127.0.0.1:5100') })`
 */
export function withoutCoachMarks(origin: string) {
  const stored = {
    'ombrix:onboarding-pacing': { sessionCap: 0 },
    'ombrix:coach-marks': { seen: { 'chat.context-compaction': { v: 1, at: 0 } } },
  }
  const localStorage = Object.entries(stored).map(([name, value]) => ({ name, value: JSON.stringify(value) }))
  return { cookies: [], origins: [{ origin, localStorage }] }
}
