/*
 * Turns a candidate style, a seed and the knobs into a DiceBear avatar, returned as a data URI.
 * The options are spread in layers, where a later layer replaces the same key of an earlier one:
 * colours, then the candidate's tuned options, then the knobs, then the caller's extra.
 */
import { Avatar } from '@dicebear/core'
import type { AvatarOptions } from './avatarStyles'
import type { AvatarCandidate } from './candidates'
import type { AvatarKnobs } from './knobs'
import { primary, TRANSPARENT, WHITE } from './primaryScale'

export interface StylePart {
  name: string
  variants: string[]
  /** In percent. */
  probability: number
}

/** An SVG data URI. `extra` wins over the knobs, and so a pinned variant over a tuned weight. */
export function renderCandidateAvatar(
  candidate: AvatarCandidate,
  seed: string,
  knobs: AvatarKnobs,
  extra?: AvatarOptions,
): string {
  return new Avatar(candidate.style, { seed, ...candidateOptions(candidate, knobs), ...extra }).toDataUri()
}

export function candidateOptions(candidate: AvatarCandidate, knobs: AvatarKnobs): AvatarOptions {
  // A knob that is not picked out here passes on under its own name, so a new field in AvatarKnobs
  // becomes an avatar option unless it is destructured too.
  const { palette, tuned, fill, motion, radius, ...transforms } = knobs
  const isShade = palette === 'soft' || palette === 'depth'
  return {
    ...(isShade ? buildShadePalette(candidate, palette) : candidate.palettes[palette]),
    ...(tuned && candidate.tuned),
    backgroundColorFill: fill,
    animationVariant: motion,
    borderRadius: radius,
    ...transforms,
  }
}

/** What can be pinned: every component but the animation and aliases. */
export function styleParts({ style }: AvatarCandidate): StylePart[] {
  return [...style.components()]
    .filter(([name, component]) => name !== 'animation' && !component.extendsName())
    .map(([name, component]) => ({
      name,
      variants: [...component.variants().keys()],
      probability: component.probability(),
    }))
}

/**
 * For the part body this reads bodyVariant and returns its keys, including those with a weight of
 * 0; undefined means that the part has no weights.
 */
export function tunedVariantNames({ tuned }: AvatarCandidate, part: string): string[] | undefined {
  const weights = tuned?.[`${part}Variant`]
  return weights ? Object.keys(weights) : undefined
}

function buildShadePalette({ roles, palettes }: AvatarCandidate, mode: 'soft' | 'depth'): AvatarOptions {
  // Without roles there are no slot names to build on, so the mark palette stands in for both
  // shades.
  if (!roles) return palettes.mark
  const { background, body, ink, accents = [] } = roles
  const accentsIn = (colors: string[]) => Object.fromEntries(accents.map((slot) => [`${slot}Color`, colors]))

  if (mode === 'soft') {
    return {
      [`${background}Color`]: primary(100),
      [`${body}Color`]: WHITE,
      [`${ink}Color`]: primary(500),
      ...accentsIn(primary(50)),
    }
  }
  // The fixed order keeps the gradient running from 656BFF to 040EFF. Accents come last, so they
  // win if a slot also has another role.
  return {
    [`${background}Color`]: TRANSPARENT,
    [`${body}Color`]: primary(400, 600),
    [`${body}ColorFill`]: 'linear',
    [`${body}ColorFillStops`]: 2,
    [`${body}ColorOrder`]: 'fixed',
    [`${ink}Color`]: WHITE,
    ...accentsIn(primary(300)),
  }
}
