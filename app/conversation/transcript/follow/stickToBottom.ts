import { type FollowAnimation, type FollowSpring, resolveFollowAnimation } from './followAnimation'

export interface StickToBottomOptions extends Partial<FollowSpring> {
  /** Animation of the first scroll to the end. False: start unlocked. */
  initial?: FollowAnimation | false
  /** Animation for following later growth. */
  resize?: FollowAnimation
  targetScrollTop?: (maximum: number, elements: { scroll: HTMLElement; content: HTMLElement }) => number
}

export interface StickToBottomState {
  /** True if locked to the end or near it. */
  isAtBottom: boolean
  isNearBottom: boolean
  escapedFromLock: boolean
}

export interface ScrollToBottomRequest {
  animation?: FollowAnimation
  /** Delay in ms. True: join a running animation. */
  wait?: boolean | number
  /** Doesn't change the lock. */
  preserveScrollPosition?: boolean
  /** User scrolling doesn't cancel the animation. */
  ignoreEscapes?: boolean
  /** How long to keep following after reaching the end. */
  duration?: number | Promise<void>
}

interface RunningAnimation {
  behavior: FollowAnimation
  promise: Promise<boolean>
  ignoreEscapes: boolean
}

const NEAR_BOTTOM_PX = 70
const FRAME_MS = 1000 / 60
const RESIZE_FOLLOW_MS = 350

export function createStickToBottom(initialOptions: StickToBottomOptions = {}) {
  let options = initialOptions
  let elements: { scroll: HTMLElement; content: HTMLElement } | null = null
  let observer: ResizeObserver | null = null
  const listeners = new Set<(state: StickToBottomState) => void>()

  let isLocked = options.initial !== false
  let isNear = false
  let hasEscaped = false

  let animation: RunningAnimation | null = null
  let velocity = 0
  let subPixels = 0
  let lastTick: number | null = null

  let resizeDifference = 0
  let contentHeight: number | null = null
  let lastScrollTop: number | null = null
  let ownScrollTop: number | null = null
  let cachedTarget: { maximum: number; value: number } | null = null

  function getState(): StickToBottomState {
    return { isAtBottom: isLocked || isNear, isNearBottom: isNear, escapedFromLock: hasEscaped }
  }

  function announce() {
    for (const listener of listeners) listener(getState())
  }

  function setLocked(value: boolean) {
    isLocked = value
    announce()
  }

  function setNear(value: boolean) {
    isNear = value
    announce()
  }

  function setEscaped(value: boolean) {
    hasEscaped = value
    announce()
  }

  function letGo() {
    setEscaped(true)
    setLocked(false)
  }

  function scrollTop(): number {
    return elements?.scroll.scrollTop ?? 0
  }

  function writeScrollTop(value: number) {
    if (!elements) return
    elements.scroll.scrollTop = value
    ownScrollTop = elements.scroll.scrollTop
  }

  function maximumScrollTop(): number {
    return elements ? elements.scroll.scrollHeight - 1 - elements.scroll.clientHeight : 0
  }

  function targetScrollTop(): number {
    const maximum = maximumScrollTop()
    if (!options.targetScrollTop || !elements) return maximum
    if (cachedTarget?.maximum === maximum) return cachedTarget.value
    const value = Math.max(0, Math.min(options.targetScrollTop(maximum, elements), maximum))
    cachedTarget = { maximum, value }
    requestAnimationFrame(() => {
      cachedTarget = null
    })
    return value
  }

  function isNearTarget(): boolean {
    return targetScrollTop() - scrollTop() <= NEAR_BOTTOM_PX
  }

  function isPressed(): boolean {
    return Boolean(elements?.content.matches(':active'))
  }

  function onScroll({ target }: Event) {
    if (target !== elements?.scroll) return
    const current = scrollTop()
    const ignored = ownScrollTop
    let previous = lastScrollTop ?? current
    lastScrollTop = current
    ownScrollTop = null
    if (ignored !== null && ignored > current) previous = ignored
    setNear(isNearTarget())

    // Delayed, since the resize that caused this scroll is reported later.
    setTimeout(() => {
      if (current === ignored) return
      if (isPressed() && document.getSelection()?.type === 'Range') return letGo()
      if (resizeDifference !== 0) return
      if (animation?.ignoreEscapes) return writeScrollTop(previous)
      if (current < previous) letGo()
      else if (current > previous) setEscaped(false)
      if (!hasEscaped && isNearTarget()) setLocked(true)
    }, 1)
  }

  function onWheel({ target, deltaY }: WheelEvent) {
    let element = target as Element | null
    while (element && !['scroll', 'auto'].includes(getComputedStyle(element).overflowY)) {
      element = element.parentElement
    }
    if (!element || element !== elements?.scroll) return
    const canScroll = elements.scroll.scrollHeight > elements.scroll.clientHeight
    if (deltaY < 0 && canScroll && !animation?.ignoreEscapes) letGo()
  }

  function onContentResize([entry]: ResizeObserverEntry[]) {
    const height = entry!.contentRect.height
    const difference = height - (contentHeight ?? height)
    const isFirst = contentHeight === null
    resizeDifference = difference
    if (scrollTop() > targetScrollTop()) writeScrollTop(targetScrollTop())
    setNear(isNearTarget())

    if (difference >= 0) {
      const follow = resolveFollowAnimation(options, isFirst ? options.initial : options.resize)
      scrollToBottom({
        animation: follow,
        wait: true,
        preserveScrollPosition: true,
        duration: follow === 'instant' ? undefined : RESIZE_FOLLOW_MS,
      })
    } else if (isNearTarget()) {
      setEscaped(false)
      setLocked(true)
    }

    contentHeight = height
    requestAnimationFrame(() => {
      setTimeout(() => {
        if (resizeDifference === difference) resizeDifference = 0
      }, 1)
    })
  }

  function scrollToBottom(request: FollowAnimation | ScrollToBottomRequest = {}): Promise<boolean> {
    const isAnimation = request === 'instant' || 'damping' in request
    const settings: ScrollToBottomRequest = isAnimation ? { animation: request } : request
    const { wait = false, ignoreEscapes = false, duration = 0 } = settings

    if (!settings.preserveScrollPosition) setLocked(true)
    const waitUntil = performance.now() + Number(wait)
    const behavior = resolveFollowAnimation(options, settings.animation)

    let endsAt = waitUntil
    if (typeof duration === 'number') endsAt += duration
    else {
      duration.finally(() => {
        endsAt = performance.now()
      })
    }

    if (wait !== true) animation = null
    if (animation?.behavior === behavior) return animation.promise

    let startTarget = targetScrollTop()
    let finish: (reached: boolean | Promise<boolean>) => void
    const run = new Promise<boolean>((resolve) => {
      finish = resolve
    })

    const step = () => {
      // Another call may have started a loop before the first step. Only one continues.
      if (animation && animation.promise !== run && animation.behavior === behavior)
        return finish(animation.promise)
      if (!isLocked) {
        animation = null
        return finish(false)
      }
      const now = performance.now()
      const elapsedFrames = (now - (lastTick ?? now)) / FRAME_MS
      animation ??= { behavior, promise: run, ignoreEscapes }
      const isOurs = animation.behavior === behavior
      if (isOurs) lastTick = now

      // A button that moved while it is pressed wouldn't get the click.
      if (isPressed() || waitUntil > now) return void requestAnimationFrame(step)

      if (scrollTop() < Math.min(startTarget, targetScrollTop())) {
        if (isOurs) move(behavior, elapsedFrames)
        return void requestAnimationFrame(step)
      }
      if (endsAt > now) {
        startTarget = targetScrollTop()
        return void requestAnimationFrame(step)
      }

      animation = null
      if (scrollTop() >= targetScrollTop()) return finish(isLocked)
      // The content has grown at the end.
      finish(
        scrollToBottom({
          animation: options.resize,
          ignoreEscapes,
          duration: Math.max(0, endsAt - now) || undefined,
        }),
      )
    }
    requestAnimationFrame(step)

    run.then(() => {
      requestAnimationFrame(() => {
        if (animation) return
        lastTick = null
        velocity = 0
      })
    })
    return run
  }

  function move(behavior: FollowAnimation, elapsedFrames: number) {
    const target = targetScrollTop()
    if (behavior === 'instant') return writeScrollTop(target)
    const before = scrollTop()
    velocity = (behavior.damping * velocity + behavior.stiffness * (target - before)) / behavior.mass
    subPixels += velocity * elapsedFrames
    writeScrollTop(before + subPixels)
    if (scrollTop() !== before) subPixels = 0
  }

  function attach(scroll: HTMLElement, content: HTMLElement) {
    detach()
    elements = { scroll, content }
    if (getComputedStyle(scroll).overflow === 'visible') scroll.style.overflow = 'auto'
    scroll.addEventListener('scroll', onScroll, { passive: true, capture: true })
    scroll.addEventListener('wheel', onWheel, { passive: true })
    observer = new ResizeObserver(onContentResize)
    observer.observe(content)
  }

  /**
   * Observes in the next frame. Changing a height inside a resize observer callback raises a
   * "ResizeObserver loop" error.
   */
  function observeNextFrame() {
    const [watching, content] = [observer, elements?.content]
    if (!watching || !content) return
    watching.unobserve(content)
    requestAnimationFrame(() => {
      if (observer === watching) watching.observe(content)
    })
  }

  function detach() {
    elements?.scroll.removeEventListener('scroll', onScroll, { capture: true })
    elements?.scroll.removeEventListener('wheel', onWheel)
    observer?.disconnect()
    observer = null
    elements = null
    contentHeight = null
  }

  return {
    attach,
    detach,
    observeNextFrame,
    destroy() {
      detach()
      listeners.clear()
    },
    setOptions(changes: Partial<StickToBottomOptions>) {
      options = { ...options, ...changes }
    },
    getState,
    onChange(listener: (state: StickToBottomState) => void) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    scrollToBottom,
    stopScroll: letGo,
    /** Call after a programmatic correction, so that its scroll event isn't taken for the user's. */
    corrected() {
      ownScrollTop = scrollTop()
    },
  }
}
