/** A little over the 4.5 : 1 that text needs, as some blocks stand on a background near the theme's own. */
const LEAST_CONTRAST = 4.8

/** Moves a colour of a theme towards white or black until it can be read on the theme's background. */
export function readableColor(color: string, background: string): string {
  const base = channelsOf(background)
  const [red, green, blue, alpha = 1] = channelsOf(color)
  const own = mix(base, [red!, green!, blue!], alpha)
  if (contrast(own, base) >= LEAST_CONTRAST) return color
  const end = luminance(base) > 0.18 ? [0, 0, 0] : [1, 1, 1]
  let lifted = own
  for (let share = 0.05; share < 1 && contrast(lifted, base) < LEAST_CONTRAST; share += 0.05)
    lifted = mix(own, end, share)
  const hex = lifted.map((channel) =>
    Math.round(channel * 255)
      .toString(16)
      .padStart(2, '0'),
  )
  return `#${hex.join('')}`
}

/** `#rgb`, `#rrggbb` or `#rrggbbaa` as parts of one. */
function channelsOf(color: string): number[] {
  const digits = color.length < 6 ? color.replace(/[\da-f]/gi, '$&$&') : color
  return (digits.match(/[\da-f]{2}/gi) ?? []).map((pair) => Number.parseInt(pair, 16) / 255)
}

const mix = (from: number[], to: number[], share: number) =>
  to.map((channel, index) => from[index]! + (channel - from[index]!) * share)

function luminance(channels: number[]) {
  const [red, green, blue] = channels.map((channel) =>
    channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4,
  )
  return 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!
}

function contrast(color: number[], other: number[]) {
  const [dark, light] = [luminance(color), luminance(other)].sort((a, b) => a - b)
  return (light! + 0.05) / (dark! + 0.05)
}
