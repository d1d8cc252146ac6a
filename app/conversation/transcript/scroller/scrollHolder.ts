import type { ScrollTarget } from './scrollRestorePlan'

interface ScrollHolderHost {
  getScrollElement: () => HTMLElement | null
  getItemStart: (key: string) => number | null
  getItemSize?: (key: string) => number | null
  getInsets?: () => { top: number; bottom: number }
}

export interface ScrollHolderOptions {
  host: ScrollHolderHost
  quietMs?: number
  maxPasses?: number
  endTolerancePx?: number
  onRelease?: (reason: ScrollRelease) => void
}

export type ScrollRelease = 'quiet' | 'exhausted' | 'interrupted'

/** Keeps a scroll target in place until the layout is stable. */
export function createScrollHolder({
  host,
  quietMs = 250,
  maxPasses = 120,
  endTolerancePx = 2,
  onRelease,
}: ScrollHolderOptions) {
  let target: ScrollTarget = { kind: 'none' }
  let isHolding = false
  let passes = 0
  let quietTimer: ReturnType<typeof setTimeout> | undefined

  function release(reason: ScrollRelease) {
    if (!isHolding) return
    stop()
    onRelease?.(reason)
  }

  function stop() {
    isHolding = false
    clearTimeout(quietTimer)
  }

  function apply(element: HTMLElement) {
    if (target.kind === 'none') return
    const maximum = Math.max(0, element.scrollHeight - element.clientHeight)
    if (target.kind === 'end') {
      if (maximum - element.scrollTop > endTolerancePx) element.scrollTop = element.scrollHeight
      return
    }
    const start = host.getItemStart(target.key)
    if (start === null) return
    const passed = (target.share ?? 0) * (host.getItemSize?.(target.key) ?? 0)
    const offset = target.align === 'center' ? centred(start, element) : null
    const desired = Math.min(Math.max(offset ?? start + passed + target.delta, 0), maximum)
    if (Math.abs(element.scrollTop - desired) > 1) element.scrollTop = desired
  }

  function centred(start: number, element: HTMLElement): number | null {
    if (target.kind !== 'anchor') return null
    const { top, bottom } = host.getInsets?.() ?? { top: 0, bottom: 0 }
    const band = element.clientHeight - top - bottom
    const size = host.getItemSize?.(target.key) ?? 0
    return size > 0 && size < band ? start - top - (band - size) / 2 : null
  }

  return {
    arm(next: ScrollTarget) {
      stop()
      target = next
      isHolding = next.kind !== 'none'
      passes = 0
    },
    assert(): boolean {
      if (!isHolding) return false
      const element = host.getScrollElement()
      if (!element) return true
      if (passes > maxPasses) {
        release('exhausted')
        return false
      }
      passes++
      apply(element)
      clearTimeout(quietTimer)
      quietTimer = setTimeout(() => {
        const current = host.getScrollElement()
        if (current) apply(current)
        release('quiet')
      }, quietMs)
      return true
    },
    interrupt: () => release('interrupted'),
    dispose: stop,
    isHolding: () => isHolding,
    current: () => target,
  }
}
