interface KeyboardInsetOptions {
  windowHeight: () => number
  setInset: (inset: string) => void
}

/**
 * How much of the page the keyboard of the iOS shell covers. The web view itself shrinks for it, sooner or
 * later than the keyboard moves, so what it has given up already is not taken off twice.
 */
export function trackNativeKeyboardInset({ windowHeight, setInset }: KeyboardInsetOptions) {
  let fullHeight = windowHeight()
  let keyboardHeight = 0
  let isShown = false
  let isInset = false

  function cover(overlap: number) {
    const lost = `100dvh - ${windowHeight()}px`
    isInset = true
    setInset(
      overlap > 0 ? `calc(${lost} + max(0px, ${overlap}px - var(--safe-bottom, 0px)))` : `calc(${lost})`,
    )
  }
  const coverRest = () =>
    cover(Math.max(0, Math.round(keyboardHeight - Math.max(0, fullHeight - windowHeight()))))

  return {
    willShow(height: number) {
      isShown = true
      keyboardHeight = height
      coverRest()
    },
    resized() {
      if (isShown) return coverRest()
      fullHeight = windowHeight()
      if (isInset) cover(0)
    },
    willHide() {
      isShown = false
      if (windowHeight() >= fullHeight) cover(0)
    },
    didHide() {
      isShown = false
      isInset = false
      fullHeight = windowHeight()
      setInset('0px')
    },
  }
}
