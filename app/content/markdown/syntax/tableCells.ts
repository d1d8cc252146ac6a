import type MarkdownIt from 'markdown-it'
import { codeSpanEnd } from './codeSpan'
import { formulaAt } from './formulaAt'

/** Stands for a literal pipe. markdown-it replaces NUL in the source, so it is free. */
const MASK = '\0'
const DIVIDER = /(?<!\\)\|/g
const DELIMITER_CELL = /^\s*:?-+:?\s*$/

/**
 * markdown-it splits rows at every `|` and drops surplus cells. This keeps formulas, code and surplus
 * text.
 */
export function tableCells(parser: MarkdownIt) {
  parser.core.ruler.before('block', 'mask-pipes', (state) => {
    if (state.src.includes('|')) state.src = maskTables(state.src.split('\n')).join('\n')
  })
  parser.core.ruler.after('block', 'unmask-pipes', (state) => {
    if (!state.src.includes(MASK)) return
    state.src = state.src.replaceAll(MASK, '|')
    for (const token of state.tokens) token.content = token.content.replaceAll(MASK, '|')
  })
  // "Left" means the side where lines begin. Columns of numbers are on the right in every script.
  parser.core.ruler.after('block', 'align-cells', ({ tokens }) => {
    for (const token of tokens) {
      if (token.attrGet('style') === 'text-align:left') token.attrSet('style', 'text-align:start')
    }
  })
}

function maskTables(lines: string[]): string[] {
  let columns = 0
  return lines.map((line, index) => {
    if (!line.includes('|')) columns = 0
    else if (columns) return maskSurplus(maskInlinePipes(line, columns), columns)
    else {
      columns = delimiterColumns(lines[index + 1] ?? '')
      if (columns) return maskInlinePipes(line, columns)
    }
    return line
  })
}

function delimiterColumns(line: string): number {
  const cells = line.includes('|') ? cellsOf(line) : []
  return cells.every((cell) => DELIMITER_CELL.test(cell)) ? cells.length : 0
}

function cellsOf(row: string): string[] {
  const cells = row
    .replace(/^[\s>]+/, '')
    .trimEnd()
    .split(DIVIDER)
  return cells.slice(cells[0] ? 0 : 1, cells.at(-1) ? undefined : -1)
}

/** In a row that has the right number of cells every pipe divides: `| $$ | $$ |` holds two price ratings. */
function maskInlinePipes(row: string, columns: number): string {
  const hasSurplus = cellsOf(row).length > columns
  const special = /[$`\\]/g
  let masked = ''
  for (let match = special.exec(row); match; match = special.exec(row)) {
    const at = match.index
    const isCode = match[0] === '`'
    const end = isCode ? codeSpanEnd(row, at) : formulaEnd(row, at)
    if (end === null) {
      if (match[0] === '\\') special.lastIndex++
      else while (row[special.lastIndex] === match[0]) special.lastIndex++
      continue
    }
    const span = isCode ? row.slice(at, end) : maskNorms(row.slice(at, end))
    masked += row.slice(masked.length, at) + (hasSurplus ? span.replace(DIVIDER, MASK) : span)
    special.lastIndex = end
  }
  return masked + row.slice(masked.length)
}

function formulaEnd(row: string, at: number): number | null {
  const formula = formulaAt(row, at)
  return formula && formula !== 'unclosed' ? formula.end : null
}

/** A pair of `\|` is TeX for a norm; a single one is an escaped pipe. */
const maskNorms = (formula: string) => formula.replace(/\\\|(.*?)\\\|/g, `\\${MASK}$1\\${MASK}`)

/** What is left over stays in the last cell. */
function maskSurplus(row: string, columns: number): string {
  const surplus = cellsOf(row).length - columns
  if (surplus <= 0) return row
  const kept = /^[\s>]*\|/.test(row) ? columns : columns - 1
  let seen = 0
  return row.replace(DIVIDER, (pipe) => (++seen > kept && seen <= kept + surplus ? MASK : pipe))
}
