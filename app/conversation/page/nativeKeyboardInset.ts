interface KeyboardInsetOptions {
  windowHeight: () => number
  setInset: (inset: string) => void
}

/**
 * The height covered by the keyboard in the iOS shell. The web view also shrinks, but not in sync with the
 * keyboard, so that part is subtracted.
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
