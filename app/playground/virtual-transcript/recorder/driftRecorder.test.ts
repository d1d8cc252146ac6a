// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createDriftRecorder } from './driftRecorder'
import { driftStatus } from './driftStats'

const FRAME_MS = 16

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

function recording() {
  const element = document.body.appendChild(document.createElement('div'))
  Object.defineProperty(element, 'scrollHeight', { value: 1050 })
  element.scrollTop = 1000
  const scroller = { rowStart: 900, isHolding: false, isPinned: false }
  const recorder = createDriftRecorder(() => ({
    getScrollElement: () => element,
    getTopRowKey: () => 'row',
    getItemStart: () => scroller.rowStart,
    getRowCount: () => 1,
    isHolding: () => scroller.isHolding,
    isPinned: () => scroller.isPinned,
  }))
  recorder.start()
  vi.advanceTimersByTime(FRAME_MS)
  return { element, scroller, recorder }
}

type Step = (bench: ReturnType<typeof recording>) => unknown

const wait =
  (ms: number): Step =>
  () =>
    vi.advanceTimersByTime(ms)
const inside =
  (name: string): Step =>
  ({ element }) =>
    element.dispatchEvent(new Event(name, { bubbles: true }))
const outside =
  (name: string): Step =>
  () =>
    window.dispatchEvent(new Event(name))
const press =
  (key: string): Step =>
  () =>
    window.dispatchEvent(new KeyboardEvent('keydown', { key }))
const set =
  (state: object): Step =>
  ({ scroller }) =>
    Object.assign(scroller, state)
const note: Step = ({ recorder }) => recorder.note('prepend')
const write: Step = ({ recorder }) => recorder.noteWrite()
const shift =
  (px: number): Step =>
  ({ scroller }) => {
    scroller.rowStart += px
    vi.advanceTimersByTime(FRAME_MS)
  }

test.each<[string, Step[], string, string?]>([
  ['a shift of 1 px', [shift(1)], 'clean'],
  ['a shift of 1.01 px', [shift(1.01)], '1 red', 'unknown'],
  ['a shift soon after a noted cause', [note, wait(96), shift(-9)], '1 red', 'prepend'],
  ['a shift long after it', [note, wait(112), shift(9)], '1 red', 'unknown'],
  ['three shifts after a write', [write, shift(9), shift(9), shift(9)], '1 red', 'unknown'],
  ['a shift during a hold', [set({ isHolding: true }), shift(9)], 'clean'],
  ['a shift soon after the wheel', [inside('wheel'), wait(272), shift(9)], 'clean'],
  ['a shift long after the wheel', [inside('wheel'), wait(304), shift(9)], '1 red', 'unknown'],
  ['a shift after a scroll key', [press('PageUp'), shift(9)], 'clean'],
  ['a shift after another key', [press('a'), shift(9)], '1 red', 'unknown'],
  [
    'a finger that rests, then lifts',
    [inside('touchstart'), wait(4000), shift(9), inside('touchend'), wait(1400), shift(9)],
    'clean',
  ],
  [
    'a cancelled touch',
    [inside('touchstart'), outside('touchcancel'), wait(1504), shift(9)],
    '1 red',
    'unknown',
  ],
  [
    'a press released outside',
    [inside('pointerdown'), outside('pointerup'), wait(208), shift(9)],
    '1 red',
    'unknown',
  ],
  ['a click elsewhere on the page', [outside('pointerup'), shift(9)], '1 red', 'unknown'],
  ['resting 50 px above the end', [set({ isPinned: true }), wait(FRAME_MS)], 'pin violated'],
  ['scrolling through that range', [set({ isPinned: true }), inside('wheel'), wait(FRAME_MS)], 'clean'],
  ['a reset', [shift(9), ({ recorder }) => recorder.reset()], 'no data'],
])('scores %s', (_name, steps, status, cause) => {
  const bench = recording()
  for (const step of steps) step(bench)
  bench.recorder.stop()

  expect(driftStatus(bench.recorder.getStats()).label).toBe(status)
  expect(JSON.parse(bench.recorder.exportJson()).events[0]?.cause).toBe(cause)
})
