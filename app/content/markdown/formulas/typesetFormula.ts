import katex from 'katex'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'

/** A few macros can expand to more elements than the page can lay out. */
const LONGEST_HTML = 300_000
const DEEPEST_GROUP = 25
const CHEMISTRY = /\\(?:ce|pu)\b/

/** The formula as HTML, or null when it isn't valid or is too large. */
export async function typesetFormula(tex: string, isDisplay: boolean): Promise<string | null> {
  if (groupDepth(tex) > DEEPEST_GROUP) return null
  try {
    if (CHEMISTRY.test(tex)) await loadWithRetry(() => import('katex/contrib/mhchem'))
    const html = katex.renderToString(tex, {
      displayMode: isDisplay,
      trust: false,
      strict: false,
      maxSize: 40,
      // Unknown to KaTeX. A label shows nothing, a reference its name.
      macros: {
        '\\label': { tokens: [], numArgs: 1 },
        '\\ref': readLabel,
        '\\eqref': (input: MacroInput) => `(${readLabel(input)})`,
      },
    })
    return html.length > LONGEST_HTML ? null : html
  } catch {
    return null
  }
}

interface MacroInput {
  /** The tokens come last first. */
  consumeArg: () => { tokens: { text: string }[] }
}

function readLabel(input: MacroInput) {
  const signs = input.consumeArg().tokens.map(({ text }) => (text === '_' ? '\\_' : text))
  return `\\text{${signs.reverse().join('')}}`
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
