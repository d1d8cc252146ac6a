import { setImmediate } from 'node:timers/promises'

const LONGEST_TASK_MS = 10
let lastBreath = 0

/** Writing a long conversation takes seconds, in which other people's calls have to be answered. */
export async function breathe() {
  if (performance.now() - lastBreath < LONGEST_TASK_MS) return
  await setImmediate()
  lastBreath = performance.now()
}
