import type { Page } from '@playwright/test'

export const middleOf = (times: number[]): number => times.sort((a, b) => a - b)[times.length >> 1]!

/** CPU time of the page's main thread, independent of other load on the machine. */
export async function watchThread(page: Page): Promise<() => Promise<number>> {
  const client = await page.context().newCDPSession(page)
  await client.send('Performance.enable', { timeDomain: 'threadTicks' })
  return async () => {
    const { metrics } = await client.send('Performance.getMetrics')
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000
  }
}

/** The longest main-thread task during `act`, in CPU time. */
export async function longestTask(page: Page, act: () => Promise<unknown>): Promise<number> {
  const events = await traceMainThread(page, act)
  const tasks = events.filter(({ name }) => name.endsWith('RunTask'))
  if (tasks.length === 0) throw new Error('The trace holds no tasks')
  return Math.max(...tasks.map(({ tdur = 0 }) => tdur)) / 1000
}

/** Median CPU time of the main thread from a key press to the frame with its character. */
export async function keyToFrame(page: Page, presses: number, keys = ['a']): Promise<number> {
  const events = await traceMainThread(page, async () => {
    for (let press = 0; press < presses; press++) {
      await page.keyboard.press(keys[press % keys.length]!)
      await page.waitForTimeout(40)
    }
  })
  const tasks = events.filter(({ name }) => name === 'ThreadControllerImpl::RunTask')
  const frames = events.filter(({ name }) => name === 'Commit').sort((a, b) => a.ts - b.ts)
  const times = events
    .filter(({ name, args }) => name === 'EventDispatch' && args.data?.type === 'keydown')
    .flatMap(({ ts: start }) => {
      const frame = frames.find(({ ts }) => ts > start)
      return frame ? [workBetween(tasks, start, frame.ts + (frame.dur ?? 0))] : []
    })
  if (times.length === 0) throw new Error('The trace holds no key press')
  return middleOf(times)
}

interface TraceEvent {
  name: string
  pid: number
  tid: number
  ts: number
  dur?: number
  tdur?: number
  args: { name?: string; data?: { type?: string; frames?: { parent?: string; processId: number }[] } }
}

async function traceMainThread(page: Page, act: () => Promise<unknown>): Promise<TraceEvent[]> {
  const browser = page.context().browser()!
  await browser.startTracing(page, {
    categories: ['toplevel', 'disabled-by-default-devtools.timeline', 'devtools.timeline'],
  })
  await act()
  const { traceEvents }: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser.stopTracing()))
  // The frame that draws diagrams has a process of its own, whose work holds nothing up.
  const { processId } = traceEvents
    .flatMap(({ args }) => args?.data?.frames ?? [])
    .find(({ parent }) => !parent)!
  const events = traceEvents.filter(({ pid }) => pid === processId)
  const main = events.find(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain')
  return events.filter(({ tid }) => tid === main?.tid)
}

/** Of a task that lies partly outside, the part inside. */
function workBetween(tasks: TraceEvent[], start: number, end: number) {
  const worked = tasks.map(({ ts, dur = 0, tdur = 0 }) => {
    const inside = Math.min(ts + dur, end) - Math.max(ts, start)
    return inside > 0 ? (tdur * inside) / dur : 0
  })
  return worked.reduce((sum, time) => sum + time, 0) / 1000
}
