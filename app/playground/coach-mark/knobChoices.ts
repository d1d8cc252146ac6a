import type {
  CoachMarkAnimation,
  CoachMarkBlocking,
  CoachMarkDesign,
  CoachMarkMotion,
  CoachMarkTracking,
} from '@/onboarding/coach-mark/coachMarkOptions'

interface Choice<Value> {
  value: Value
  label: string
  title: string
}

const choices = <Value extends string>(rows: Record<Value, [label: string, blurb: string]>) =>
  Object.entries<[string, string]>(rows).map(
    ([value, [label, title]]): Choice<Value> => ({ value: value as Value, label, title }),
  )

export const COACH_MARK_DESIGNS = choices<CoachMarkDesign>({
  onion: ['Onion', 'A solid surface inverted against the theme, with a long tail and its own choreography.'],
  card: ['Card', 'The ordinary popover surface, with a border and a small arrow.'],
})

export const COACH_MARK_MOTIONS = choices<CoachMarkMotion>({
  bloom: ['Bloom', 'One uniform swell out of the tail tip, 8% past full size and back (437 ms at 560).'],
  drop: [
    'Drop',
    'A bead forms at the anchor, stretches down the tail, then the head inflates (560 ms at 560).',
  ],
  hinge: ['Hinge', 'Swings open around the tip like a tag on a pin, settling past level (420 ms at 560).'],
  pop: ['Pop', 'Half the time of the others; corners never go elliptical (280 ms at 560).'],
  swell: ['Swell', 'Critically damped, never passes its mark; slow radius morph (627 ms at 560).'],
  silk: ['Silk', 'No spring; eases out and in and is finished when it stops (520 ms at 560).'],
  breathe: ['Breathe', 'Starts near two-thirds size, so it materialises rather than grows (678 ms at 560).'],
  lift: ['Lift', 'The shape lands early, the corners keep resolving after (459 ms at 560).'],
  settle: ['Settle', 'Swell with a heartbeat: three pixels past full, read as a settle (560 ms at 560).'],
  draw: ['Draw', 'Width trails length slightly, so the opening direction shows (582 ms at 560).'],
})

export const COACH_MARK_ANIMATIONS = choices<CoachMarkAnimation>({
  spring: ['Spring', 'Overshoots, swings back twice, then rests.'],
  pop: ['Pop', 'One soft overshoot out of the anchor.'],
  rise: ['Rise', 'Travel only, no scale.'],
  blur: ['Focus pull', 'Sharpens out of a blur.'],
  unfold: ['Unfold', 'A 3D hinge on the edge that faces the anchor.'],
  stock: ['Stock', 'The entrance of every other popover.'],
})

export const COACH_MARK_BLOCKING_MODES = choices<CoachMarkBlocking>({
  outside: ['Outside only', 'Clicks around the cut-out dismiss; the highlighted control stays clickable.'],
  all: ['Everything', 'A click anywhere dismisses.'],
  none: ['Nothing', 'The dimming is decorative; the page stays live.'],
})

export const COACH_MARK_TRACKING_MODES = choices<CoachMarkTracking>({
  optimized: ['Optimized', 'Follows scrolling, resizing and layout changes, but not style animations.'],
  always: ['Every frame', 'Measures the anchor on every animation frame while open.'],
})
