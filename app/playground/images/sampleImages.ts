/**
 * Makes demo images without any files: `makeSampleImage` draws a gradient with its dimensions as
 * an SVG data URI, and `sample` adds the texts, taking the badge from the file extension, so
 * `forest.png` gives `PNG`.
 */
const sample = (src: string, filename: string, meta: string) => ({
  src,
  alt: filename,
  filename,
  badge: filename.split('.').at(-1)?.toUpperCase(),
  meta,
})

/** The props of `BaseFocusableImage`. Names and sizes are display texts only. */
export const SAMPLE_IMAGES = [
  sample(makeSampleImage(1600, 900, '#6366f1', '#0ea5e9'), 'river-canyon.jpg', '1600 × 900 · 412 KB'),
  sample(makeSampleImage(900, 1400, '#f43f5e', '#8b5cf6'), 'pug-portrait.jpg', '900 × 1400 · 288 KB'),
  sample(makeSampleImage(1200, 1200, '#10b981', '#14b8a6'), 'forest.png', '1200 × 1200 · 934 KB'),
  sample(makeSampleImage(2200, 640, '#f59e0b', '#ef4444'), 'skyline-pano.webp', '2200 × 640 · 1.1 MB'),
  // Not a picture: it fails like a dead address, without a request to another host.
  sample('data:image/png;base64,AAAA', 'missing.png', 'unreachable URL'),
] as const

function makeSampleImage(width: number, height: number, fromColor: string, toColor: string) {
  // A fifth of the shorter side keeps the label inside wide and tall images alike: 2200 × 640
  // gives 128.
  const fontSize = Math.round(Math.min(width, height) / 5)
  const svg = `<svg xmlns='http://www.w3.org/2000/svg' width='${width}' height='${height}'>
    <linearGradient id='g' x1='0' y1='0' x2='1' y2='1'>
      <stop offset='0' stop-color='${fromColor}'/><stop offset='1' stop-color='${toColor}'/>
    </linearGradient>
    <rect width='100%' height='100%' fill='url(#g)'/>
    <text x='50%' y='50%' fill='white' font-family='sans-serif' font-weight='700' font-size='${fontSize}'
      text-anchor='middle' dominant-baseline='middle'>${width}×${height}</text>
  </svg>`
  // Encoding is needed because a raw `#`, as in the colours, would start a URL fragment and cut
  // the image off.
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}
