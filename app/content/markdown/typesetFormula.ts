import katex from 'katex'

/** The formula as HTML, or null when it isn't valid. */
export function typesetFormula(tex: string, isBlock: boolean): string | null {
  try {
    return katex.renderToString(tex, { displayMode: isBlock, trust: false, strict: false, maxSize: 40 })
  } catch {
    return null
  }
}
