import { expect, it } from 'vitest'
import { trackNativeKeyboardInset } from './nativeKeyboardInset'

it('covers only what the web view has not given up to the keyboard yet', () => {
  let height = 800
  let inset = '0px'
  const keyboard = trackNativeKeyboardInset({
    windowHeight: () => height,
    setInset: (next) => {
      inset = next
    },
  })
  const covered = (overlap: number) =>
    `calc(100dvh - ${height}px + max(0px, ${overlap}px - var(--safe-bottom, 0px)))`

  keyboard.willShow(300)
  expect(inset).toBe(covered(300))
  height = 600
  keyboard.resized()
  expect(inset).toBe(covered(100))
  height = 500
  keyboard.resized()
  expect(inset).toBe('calc(100dvh - 500px)')

  keyboard.willHide()
  height = 800
  keyboard.resized()
  expect(inset).toBe('calc(100dvh - 800px)')
  keyboard.didHide()
  expect(inset).toBe('0px')
  height = 400
  keyboard.resized()
  expect(inset).toBe('0px')
})
