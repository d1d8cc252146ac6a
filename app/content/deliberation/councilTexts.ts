/** The beginning of an answer on one line, without its Markdown. */
export function plainLine(markdown: string): string {
  return markdown
    .replace(/```.*?```/gs, ' ')
    .replace(/^\s*-+(?!\S)|[*_`#>]/gm, '')
    .replace(/\s+/g, ' ')
    .trim()
}

/** In percent, by place from 0. */
export function rankingBarWidth(place: number): number {
  return [100, 72, 52, 38][place] ?? Math.max(28, 100 - 18 * place)
}

export function placeMarker(place: number, formatNumber: (value: number) => string): string {
  return ['🥇', '🥈', '🥉'][place] ?? `#${formatNumber(place + 1)}`
}
