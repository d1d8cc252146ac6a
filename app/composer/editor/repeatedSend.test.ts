// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { forgetLastSend, isEnterRepeated } from './repeatedSend'

const pressEnter = () => window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))

test('an Enter right after a press by a screen reader is repeated, but not one after a mouse press', () => {
  pressEnter()
  for (const [press, repeats] of [
    [{ detail: 1, buttons: 1 }, false],
    [{ detail: 0, buttons: 0 }, true],
  ] as const) {
    window.dispatchEvent(new MouseEvent('mousedown', press))
    pressEnter()
    expect(isEnterRepeated()).toBe(repeats)
  }

  // In a list that keeps the focus, an option gets no `mousedown`.
  forgetLastSend()
  window.dispatchEvent(new MouseEvent('click'))
  pressEnter()
  expect(isEnterRepeated()).toBe(true)
})
