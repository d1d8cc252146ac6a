import type { FollowAnimation } from '@/conversation/transcript/follow/followAnimation'

export interface ScrollPlace {
  top: number
  range: number
}

/** How the box follows growth. */
export const FOLLOW_SPRINGS = {
  spring: { damping: 0.7, stiffness: 0.1, mass: 1.25 },
  glide: { damping: 0.7, stiffness: 0.1, mass: 0.9 },
  track: { damping: 0.8, stiffness: 0.3, mass: 0.7 },
  instant: 'instant',
} satisfies Record<string, FollowAnimation>

export type FollowMode = keyof typeof FOLLOW_SPRINGS

export const FOLLOW_BREAK_PX = 2
const FOLLOW_RESUME_PX = 70
const BEHIND_PX = 2

/** A document that shrinks pulls the box up too: that is not the reader's doing. */
export function followsAfterScroll(follows: boolean, before: ScrollPlace, now: ScrollPlace): boolean {
  if (now.top < before.top - FOLLOW_BREAK_PX && now.range >= before.range) return false
  return follows || (now.top > before.top && now.range - now.top <= FOLLOW_RESUME_PX)
}

/** How far below the fold the newest text sat, from one sample per frame. */
export function summarizeBehind(samples: readonly number[]) {
  const sorted = samples.toSorted((a, b) => a - b)
  const at = (share: number) => Math.round(sorted[Math.floor(sorted.length * share)] ?? 0)
  const behind = sorted.filter((pixels) => pixels > BEHIND_PX).length
  return { p50: at(0.5), p90: at(0.9), percent: behind && Math.round((behind / sorted.length) * 100) }
}
