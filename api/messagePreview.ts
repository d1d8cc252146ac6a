const MAX_LENGTH = 200
/** Enough for one line, however much markup comes first. */
const MAX_SOURCE_LENGTH = 10_000

const BLOCKS = /```[\s\S]*?(?:```|$)|\$\$[\s\S]*?\$\$|\\\[[\s\S]*?\\\]/g
/** Prices aren't formulas: no space just inside the signs, no digit after the second. */
const INLINE_FORMULA = /(?<!\$)\$(?!\s)([^$\n]+)(?<!\s)\$(?!\d)|\\\((.+?)\\\)/g
const LINK = /!?\[([^[\]]*)\]\((?:[^()\s]|\([^()\s]*\))*(?: "[^"]*")?\)/g
const BLOCK_MARKS = /```\w*|\$\$|\\[[\]]|\||^[ >]*#+ |^ *(?:[-+*>]|\d+\.) (?:\[[ xX]\] )?|-{3,}/gm
/** Not the sign in `2*3` or `2 * 3`. */
const INLINE_MARKS = /~~|`|\*{2,}|\*(?!(?<=\d\*)\d|(?<=\s\*)\s)/g

/** A message as one line of plain text, without code and formulas if there is other text. */
export function previewOf(content: string) {
  const source = content.slice(0, MAX_SOURCE_LENGTH)
  return plainLine(source.replace(BLOCKS, ' ')) || plainLine(source)
}

function plainLine(markdown: string) {
  return markdown
    .replace(LINK, '$1')
    .replace(INLINE_FORMULA, (_, dollars?: string, brackets?: string) =>
      plainFormula(dollars ?? brackets ?? ''),
    )
    .replace(BLOCK_MARKS, ' ')
    .replace(INLINE_MARKS, '')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, MAX_LENGTH)
}

/** `x = 2` reads well as it is; TeX commands and groups don't. */
const plainFormula = (formula: string) => (/[\\{]/.test(formula) ? '…' : formula)
