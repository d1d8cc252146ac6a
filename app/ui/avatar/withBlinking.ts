import type { AvatarPace } from './userAvatarSrc'

type Change = [cycleSeconds: number, from: number, to: number, opacity: 0 | 1]

/** Animated parts of the robot's face: three rows of the eyes, the small and the large smile. */
const CHANGES: Record<string, Change> = {
  er3: [4.8, 0.895, 0.965, 0],
  er4: [4.8, 0.905, 0.955, 0],
  er5: [4.8, 0.915, 0.945, 0],
  msm: [9, 0.57, 0.83, 0],
  mlg: [9, 0.57, 0.83, 1],
}
const STRETCH = { fastest: 0.75, fast: 0.9, medium: 1, slow: 1.15, slowest: 1.35 }

/**
 * Makes a static robot blink and smile with SMIL, which is idle between changes. DiceBear's CSS animations
 * run on the main thread at 60 frames a second for every avatar.
 */
export function withBlinking(svg: string, pace: AvatarPace): string {
  if (pace === 'none') return svg
  return svg.replace(
    /<(\w+)([^>]* class="dbpb-(er[345]|msm|mlg)"[^>]*)\/>/g,
    (_, tag, attributes, part, at) => {
      const [cycleSeconds, from, to, opacity] = CHANGES[part]!
      const time = (share: number) => `${(share * cycleSeconds * STRETCH[pace]).toFixed(3)}s`
      const timing = `begin="${time(from)};change${at}.begin+${time(1)}" dur="${time(to - from)}"`
      return `<${tag}${attributes}><set id="change${at}" attributeName="opacity" to="${opacity}" ${timing}/></${tag}>`
    },
  )
}
