// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest'
import { useSafeAreaCollisionPadding } from './useSafeAreaCollisionPadding'

const page = document.documentElement.style

afterEach(() => vi.useRealTimers())

test('panels keep clear of the device’s edges, also when its styles follow a turn late', () => {
  vi.useFakeTimers()
  page.setProperty('--safe-top', '47px')
  page.setProperty('--safe-bottom', '12.5px')
  page.setProperty('--safe-left', '-5px')
  const plain = useSafeAreaCollisionPadding(() => undefined)
  const own = useSafeAreaCollisionPadding(() => ({ top: 10 }))
  expect(plain.value).toEqual({ top: 55, right: 8, bottom: 20.5, left: 8 })
  expect(own.value).toEqual({ top: 57, right: 0, bottom: 12.5, left: 0 })

  window.dispatchEvent(new Event('orientationchange'))
  page.setProperty('--safe-top', '0px')
  page.setProperty('--safe-left', '47px')
  expect(plain.value.left).toBe(8)
  vi.advanceTimersByTime(150)
  expect(plain.value).toEqual({ top: 8, right: 8, bottom: 20.5, left: 55 })
})
