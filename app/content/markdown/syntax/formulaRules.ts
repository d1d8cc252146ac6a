import type MarkdownIt from 'markdown-it'
import type { RuleBlock } from 'markdown-it/lib/parser_block.mjs'
import type { RuleInline } from 'markdown-it/lib/parser_inline.mjs'
import type StateBlock from 'markdown-it/lib/rules_block/state_block.mjs'
import { lineText, pushParagraph } from './blockLines'
import {
  closerOf,
  findCloser,
  formulaAt,
  hasTexSign,
  isFormula,
  isProse,
  LONGEST_FORMULA,
  type Opener,
} from './formulaAt'

interface DisplayFormula {
  tex: string
  /** What follows the closer on its line. */
  rest: string
  lastLine: number
  /** The answer is still being written, and ends inside the formula. */
  isOpen: boolean
}

/** An opener begins its line, or ends it. */
const DISPLAY_OPENER =
  /^(?:\$\$(?!\$)|\\\[|\\begin\{(?:align|alignat|equation|gather)\*?\})|(?<=[\s:：])(?:\$\$|\\\[)$/
const PUNCTUATION = /^\s*[.,;:!?،؛؟。、]*/

/** `$…$` and `\(…\)`, and the display formulas `$$…$$` and `\[…\]`, as blocks or inside a line. */
export function formulaRules(parser: MarkdownIt) {
  parser.inline.ruler.before('escape', 'formula', inlineFormula)
  parser.block.ruler.before('lheading', 'formula', blockFormula, {
    alt: ['paragraph', 'reference', 'blockquote'],
  })
}

const inlineFormula: RuleInline = (state, silent) => {
  const { src, pos } = state
  if (src[pos] !== '$' && src[pos] !== '\\') return false
  const formula = formulaAt(src, pos)
  if (formula && formula !== 'unclosed' && formula.end <= state.posMax) {
    if (!silent) {
      const token = state.push('math_inline', 'math', 0)
      token.content = formula.tex.trim()
      token.meta = { isDisplay: formula.isDisplay }
    }
    state.pos = formula.end
    return true
  }
  // The second sign of `$$` or `$$$` opens nothing either.
  while (state.pos < state.posMax && src[state.pos] === '$') state.pos++
  if (!silent) state.pending += src.slice(pos, state.pos)
  return state.pos > pos
}

const blockFormula: RuleBlock = (state, startLine, endLine, silent) => {
  const line = lineText(state, startLine).trimEnd()
  const match = DISPLAY_OPENER.exec(line)
  if (!match) return false
  const opener = match[0] as Opener
  const lead = line.slice(0, match.index).trim()
  if (lead && (lead.includes(opener) || lead.includes('|') || isUnfinished(state, startLine))) return false

  const formula = readFormula(state, opener, line.slice(match.index + opener.length), startLine, endLine)
  if (!formula) return false
  const punctuation = PUNCTUATION.exec(formula.rest)![0]
  const words = formula.rest.slice(punctuation.length).trim()
  // A formula within one line of words stays in its sentence.
  if (words && formula.lastLine === startLine) return false
  if (lead && !formula.isOpen && !hasTexSign(formula.tex)) return false
  if (silent) return true

  const first = state.tokens.length
  if (lead) pushParagraph(state, lead)
  const token = state.push('math_block', 'math', 0)
  token.content = opener.startsWith('\\begin') ? opener + formula.tex + closerOf(opener) : formula.tex.trim()
  token.info = punctuation.trim()
  token.meta = { isDisplay: true, isOpen: formula.isOpen }
  if (words) pushParagraph(state, words)
  state.line = formula.lastLine + 1
  // They share lines, so together they are one block.
  state.tokens[first]!.map = [startLine, state.line]
  return true
}

function readFormula(
  state: StateBlock,
  opener: Opener,
  firstLine: string,
  startLine: number,
  endLine: number,
): DisplayFormula | null {
  let tex = ''
  let hasGap = false
  for (let line = startLine; line < endLine; line++) {
    const text = line === startLine ? firstLine : lineText(state, line)
    const closer = findCloser(text, 0, opener)
    if (closer === 'blocked' || tex.length > LONGEST_FORMULA) return null
    const part = closer === 'none' ? text : text.slice(0, closer)
    hasGap ||= line > startLine && !text
    // Only a formula whose opener stands alone goes on after an empty line, and then not with a sentence.
    if (
      hasGap &&
      (firstLine || isSentence(part) || (closer !== 'none' && opensAnother(text, closer, opener)))
    )
      return null
    if (isProse(part)) return null
    tex += part
    if (closer !== 'none') {
      const rest = text.slice(closer + closerOf(opener).length)
      const isOpen = line === startLine && isUnfinished(state, line)
      return isFormula(tex, opener) ? { tex, rest, lastLine: line, isOpen } : null
    }
    tex += '\n'
  }
  const isAtEnd = state.env.isGrowing && state.eMarks[endLine - 1]! >= state.src.length - 1
  const isUndecided = firstLine && endLine === startLine + 1 && !hasTexSign(opener + firstLine)
  return isAtEnd && !isUndecided ? { tex, rest: '', lastLine: endLine - 1, isOpen: true } : null
}

const isSentence = (line: string) =>
  /^#+ /.test(line) || /(?:\p{L}{2,20}[,:]? ){3}/u.test(line.replace(/\\\w+(\{[^{}]*\})?/g, ''))

/** What looks like the closer is the opener of a formula that is whole on its line. */
const opensAnother = (line: string, at: number, opener: Opener) =>
  line.includes(closerOf(opener), at + opener.length)

const isUnfinished = (state: StateBlock, line: number) =>
  Boolean(state.env.isGrowing) && state.eMarks[line] === state.src.length
