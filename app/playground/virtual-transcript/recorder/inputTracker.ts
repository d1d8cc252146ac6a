const INPUT_GRACE_MS = { wheel: 300, touch: 1500, pointer: 200, key: 300 }
const SCROLL_KEYS = ['PageUp', 'PageDown', 'Home', 'End', 'ArrowUp', 'ArrowDown', ' ', 'Spacebar']

type Channel = keyof typeof INPUT_GRACE_MS

/** Tracks whether the user is scrolling an element, or has just done so. */
export function trackInput(element: HTMLElement) {
  const listeners = new AbortController()
  const pressed = new Set<Channel>()
  let deadline = 0

  function on(target: EventTarget, names: string[], listener: (event: Event) => void) {
    for (const name of names)
      target.addEventListener(name, listener, { passive: true, signal: listeners.signal })
  }

  function extend(channel: Channel) {
    deadline = Math.max(deadline, performance.now() + INPUT_GRACE_MS[channel])
  }

  function release(channel: Channel) {
    if (pressed.delete(channel)) extend(channel)
  }
  const releaseTouch = () => release('touch')

  on(element, ['wheel'], () => extend('wheel'))
  on(element, ['touchmove'], () => extend('touch'))
  on(element, ['pointerdown'], () => pressed.add('pointer'))
  on(element, ['touchstart'], ({ target }) => {
    pressed.add('touch')
    // The touched row may be unmounted under the finger; its events then reach nothing else.
    on(target!, ['touchend', 'touchcancel'], releaseTouch)
  })
  // A press may be released anywhere.
  on(window, ['pointerup', 'pointercancel'], () => release('pointer'))
  on(window, ['touchend', 'touchcancel'], releaseTouch)
  on(window, ['keydown'], (event) => {
    if (SCROLL_KEYS.includes((event as KeyboardEvent).key)) extend('key')
  })

  return {
    isActive: () => pressed.size > 0 || performance.now() < deadline,
    stop: () => listeners.abort(),
  }
}
