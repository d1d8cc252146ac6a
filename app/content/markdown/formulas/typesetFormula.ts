import katex from 'katex'

/** A few macros can expand to more elements than the page can lay out. */
const LONGEST_HTML = 300_000
const DEEPEST_GROUP = 25

/** The formula as HTML, or null when it isn't valid or is too large. */
export function typesetFormula(tex: string, isDisplay: boolean): string | null {
  if (groupDepth(tex) > DEEPEST_GROUP) return null
  try {
    const html = katex.renderToString(tex, {
      displayMode: isDisplay,
      trust: false,
      strict: false,
      maxSize: 40,
    })
    return html.length > LONGEST_HTML ? null : html
  } catch {
    return null
  }
}

function groupDepth(tex: string): number {
  let depth = 0
  let deepest = 0
  for (const [sign] of tex.matchAll(/\\.|[{}]/g)) {
    if (sign === '{') deepest = Math.max(deepest, ++depth)
    if (sign === '}') depth--
  }
  return deepest
}
