// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createStickToBottom, type StickToBottomOptions } from './stickToBottom'

let refreshRate: number
let reportResize: (height: number) => void

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  refreshRate = 60
  vi.stubGlobal('requestAnimationFrame', (step: () => void) => setTimeout(step, 1000 / refreshRate))
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(report: (entries: unknown[]) => void) {
        reportResize = (height) => report([{ contentRect: { height } }])
      }
      observe() {}
      disconnect() {}
    },
  )
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function follow(options: StickToBottomOptions = {}, height = 2000) {
  const scroll = document.createElement('div')
  const content = scroll.appendChild(document.createElement('div'))
  document.body.append(scroll)
  let offset = 0
  let total = height
  Object.defineProperties(scroll, {
    clientHeight: { value: 600 },
    scrollHeight: { get: () => total },
    scrollTop: {
      get: () => offset,
      // Browsers take whole pixels.
      set: (value: number) => {
        offset = Math.floor(Math.min(Math.max(value, 0), total - 600))
        setTimeout(() => scroll.dispatchEvent(new Event('scroll')))
      },
    },
  })
  scroll.style.overflowY = 'auto'
  const engine = createStickToBottom(options)
  engine.attach(scroll, content)
  const grow = (by: number) => {
    total += by
    reportResize(total)
  }
  reportResize(total)
  return { engine, scroll, content, grow, end: () => total - 1 - 600 }
}

test.each([60, 120])('growth is followed to the same resting place at %i Hz', (hertz) => {
  refreshRate = hertz
  const { scroll, grow, end } = follow({
    initial: 'instant',
    resize: { damping: 0.7, stiffness: 0.1, mass: 1.25 },
  })
  vi.advanceTimersByTime(100)
  expect(scroll.scrollTop).toBe(end())

  const offsets: number[] = []
  for (let chunk = 0; chunk < 40; chunk++) {
    grow(chunk % 4 === 0 ? 27 : 0)
    vi.advanceTimersByTime(25)
    offsets.push(scroll.scrollTop)
  }
  vi.advanceTimersByTime(2000)
  expect(scroll.scrollTop).toBe(end())
  expect(offsets).toEqual(offsets.toSorted((a, b) => a - b))
})

test('one pixel up lets go, coming near the end takes hold again', () => {
  const { engine, scroll, grow, end } = follow({ initial: 'instant' })
  vi.advanceTimersByTime(400)
  scroll.scrollTop -= 1
  vi.advanceTimersByTime(5)
  expect(engine.getState()).toMatchObject({ escapedFromLock: true })

  const left = scroll.scrollTop
  grow(500)
  vi.advanceTimersByTime(500)
  expect(scroll.scrollTop).toBe(left)
  expect(engine.getState().isAtBottom).toBe(false)

  scroll.scrollTop = end() - 69
  vi.advanceTimersByTime(5)
  expect(engine.getState()).toMatchObject({ isAtBottom: true, escapedFromLock: false })
})

test('a wheel turned up lets go, unless it turns inside a box that scrolls by itself', () => {
  const { engine, scroll, content } = follow({ initial: 'instant' })
  const box = content.appendChild(document.createElement('pre'))
  const turnUp = (element: Element) =>
    element.dispatchEvent(new WheelEvent('wheel', { deltaY: -9, bubbles: true }))

  box.style.overflowY = 'auto'
  turnUp(box)
  expect(engine.getState().escapedFromLock).toBe(false)
  turnUp(scroll)
  expect(engine.getState().escapedFromLock).toBe(true)
})

test('a press on the content pauses it', () => {
  const { scroll, content, grow, end } = follow({ initial: 'instant', resize: 'instant' })
  vi.advanceTimersByTime(100)
  const before = scroll.scrollTop
  const press = vi.spyOn(content, 'matches').mockReturnValue(true)
  grow(300)
  vi.advanceTimersByTime(500)
  expect(scroll.scrollTop).toBe(before)

  press.mockRestore()
  vi.advanceTimersByTime(100)
  expect(scroll.scrollTop).toBe(end())
})

test('a selection drawn down to the end lets go, also while the content grows', () => {
  const { engine, scroll, content, grow, end } = follow({ initial: false })
  content.textContent = 'selected'
  vi.spyOn(content, 'matches').mockReturnValue(true)
  document.getSelection()!.selectAllChildren(content)
  vi.advanceTimersByTime(100)
  void engine.scrollToBottom()
  grow(300)
  scroll.scrollTop = end()
  vi.advanceTimersByTime(5)
  expect(engine.getState().escapedFromLock).toBe(true)
})

test('rows above that turn out lower do not end the way to the end', () => {
  const { engine, scroll, end } = follow({ initial: false })
  void engine.scrollToBottom()
  vi.advanceTimersByTime(100)
  expect(scroll.scrollTop).toBeGreaterThan(200)
  scroll.scrollTop -= 150
  engine.corrected()
  vi.advanceTimersByTime(2000)
  expect(scroll.scrollTop).toBe(end())
})

test('it starts where the container is when told so, and goes to the end when asked', async () => {
  const { engine, scroll, end } = follow({ initial: false })
  vi.advanceTimersByTime(500)
  expect(scroll.scrollTop).toBe(0)

  const arrival = engine.scrollToBottom({ animation: 'instant', ignoreEscapes: true })
  vi.advanceTimersByTime(100)
  expect(scroll.scrollTop).toBe(end())
  await expect(arrival).resolves.toBe(true)
})

test('however long the content grows, one loop follows it', () => {
  const { grow } = follow({ initial: 'instant', resize: { damping: 0.7, stiffness: 0.1, mass: 1.25 } })
  // Simulates uneven streaming with pauses.
  for (let chunk = 0; chunk < 300; chunk++) {
    grow(chunk % 3)
    vi.advanceTimersByTime(chunk % 7)
  }
  grow(500)
  vi.advanceTimersByTime(50)
  const askForFrame = vi.spyOn(globalThis, 'requestAnimationFrame')
  vi.advanceTimersByTime(160)
  expect(askForFrame).toHaveBeenCalledTimes(10)
})
