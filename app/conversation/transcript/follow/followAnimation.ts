export interface FollowSpring {
  readonly damping: number
  readonly stiffness: number
  readonly mass: number
}

/** Animations are compared by identity, so equal springs must be the same object. */
export type FollowAnimation = 'instant' | FollowSpring

const DEFAULT_SPRING: FollowSpring = { damping: 0.7, stiffness: 0.05, mass: 1.25 }

const springs = new Map<string, FollowSpring>()

/** Later arguments win; what is absent is taken from the ones before. */
export function resolveFollowAnimation(
  ...layers: (FollowAnimation | Partial<FollowSpring> | false | undefined)[]
): FollowAnimation {
  let { damping, stiffness, mass } = DEFAULT_SPRING
  let instant = false
  for (const layer of layers) {
    if (!layer) continue
    instant = layer === 'instant'
    if (layer === 'instant') continue
    damping = layer.damping ?? damping
    stiffness = layer.stiffness ?? stiffness
    mass = layer.mass ?? mass
  }
  if (instant) return 'instant'

  const id = `${damping}/${stiffness}/${mass}`
  const spring = springs.get(id) ?? Object.freeze({ damping, stiffness, mass })
  springs.set(id, spring)
  return spring
}
