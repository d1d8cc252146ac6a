import type { Options } from 'canvas-confetti'
import { prefersReducedMotion } from '@/foundation/preferences/reducedMotion'

/** Confetti from a slider's thumb. Call it once the new value has rendered; a hidden slider fires nothing. */
export async function burstAtThumb(slider: Element | undefined, options: Options): Promise<void> {
  const thumb = slider?.querySelector('[role=slider]')
  if (!thumb || prefersReducedMotion()) return

  const glides = thumb.getAnimations().filter((animation) => animation instanceof CSSTransition)
  const [{ default: confetti }] = await Promise.all([
    import('canvas-confetti'),
    Promise.allSettled(glides.map(({ finished }) => finished)),
  ])

  const { left, top, width, height } = thumb.getBoundingClientRect()
  if (!width) return
  const origin = { x: (left + width / 2) / innerWidth, y: (top + height / 2) / innerHeight }
  void confetti({ ...options, origin, disableForReducedMotion: true })
}
