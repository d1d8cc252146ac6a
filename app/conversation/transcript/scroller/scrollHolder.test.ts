import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createScrollHolder, type ScrollRelease } from './scrollHolder'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function holderOver(starts: Record<string, number>, sizes: Record<string, number> = {}) {
  const element = { scrollTop: 0, scrollHeight: 5000, clientHeight: 600 } as HTMLElement
  const released: ScrollRelease[] = []
  const holder = createScrollHolder({
    host: {
      getScrollElement: () => element,
      getItemStart: (key) => starts[key] ?? null,
      getItemSize: (key) => sizes[key] ?? null,
      getInsets: () => ({ top: 60, bottom: 140 }),
    },
    quietMs: 300,
    onRelease: (reason) => released.push(reason),
  })
  return { element, released, holder, starts }
}

test('a row stays in its place while the rows above it get their height', () => {
  const { element, released, holder, starts } = holderOver({ a: 1000 })
  holder.arm({ kind: 'anchor', key: 'a', delta: 25 })
  holder.assert()
  expect(element.scrollTop).toBe(1025)

  starts.a = 1400
  vi.advanceTimersByTime(299)
  holder.assert()
  expect(element.scrollTop).toBe(1425)

  vi.advanceTimersByTime(300)
  expect(released).toEqual(['quiet'])
  expect(holder.assert()).toBe(false)
})

test('a share of a row stays in its place while the row gets its height', () => {
  const sizes = { a: 800 }
  const { element, holder } = holderOver({ a: 1000 }, sizes)
  holder.arm({ kind: 'anchor', key: 'a', delta: 0, share: 0.25 })
  holder.assert()
  expect(element.scrollTop).toBe(1200)
  sizes.a = 400
  holder.assert()
  expect(element.scrollTop).toBe(1100)
})

test.each([
  ['a row that fits stands in the middle of the free band', 200, 1000 - 60 - 100],
  ['a taller row begins below the header', 500, 1000 - 60],
])('%s', (_, size, offset) => {
  const { element, holder } = holderOver({ a: 1000 }, { a: size })
  holder.arm({ kind: 'anchor', key: 'a', delta: -60, align: 'center' })
  holder.assert()
  expect(element.scrollTop).toBe(offset)
})

test('it lets go when the reader interferes, and after too many passes', () => {
  const { released, holder } = holderOver({})
  holder.arm({ kind: 'end' })
  holder.interrupt()
  holder.interrupt()
  expect(released).toEqual(['interrupted'])

  holder.arm({ kind: 'end' })
  const passes = Array.from({ length: 122 }, () => holder.assert())
  expect(passes.lastIndexOf(true)).toBe(120)
  expect(released).toEqual(['interrupted', 'exhausted'])

  holder.arm({ kind: 'end' })
  holder.dispose()
  vi.runAllTimers()
  expect(released).toHaveLength(2)
})
