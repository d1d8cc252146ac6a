// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { effectScope, ref, shallowRef } from 'vue'
import { useTooltipLongPress } from './useTooltipLongPress'

vi.mock('@/foundation/platform/useCoarsePointer', () => ({ useCoarsePointer: () => ref(true) }))

test.each([
  ['lifts', ['pointerup', 'pointerleave']],
  ['scrolls', ['pointermove', 'pointercancel', 'pointerleave']],
])('after a long press, the tooltip stays for a moment once the finger %s', (_, events) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const button = document.createElement('button')
  const [onShow, onHide] = [vi.fn(), vi.fn()]
  effectScope().run(() => useTooltipLongPress({ reference: shallowRef(button), onShow, onHide }))

  button.dispatchEvent(new PointerEvent('pointerdown', { pointerType: 'touch' }))
  vi.advanceTimersByTime(500)
  expect(onShow).toHaveBeenCalledOnce()
  onHide.mockClear()
  for (const type of events)
    button.dispatchEvent(new PointerEvent(type, { pointerType: 'touch', clientY: 20 }))
  vi.advanceTimersByTime(400)
  expect(onHide).not.toHaveBeenCalled()
  vi.advanceTimersByTime(50)
  expect(onHide).toHaveBeenCalledOnce()
})
