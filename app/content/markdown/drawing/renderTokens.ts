import type Token from 'markdown-it/lib/token.mjs'
import { h, type VNodeArrayChildren, withDirectives } from 'vue'
import { vScrollFocus } from '@/ui/layout/scrollFocus'
import { languageOf } from '@/ui/text/languageOf'
import { withWordBreaks } from '@/ui/text/longWords'
import { splitRuns, splitWhole } from '@/ui/text/splitRuns'
import { type Direction, textDirection } from '@/ui/text/textDirection'
import CodeBlock from '../../code/CodeBlock.vue'
import { parseFenceInfo } from '../../code/fenceInfo'
import { languageTitle } from '../../code/languageTitle'
import { PlainCode } from '../../code/withPhrases'
import DiagramBlock from '../../diagram/DiagramBlock.vue'
import FormulaView from '../formulas/FormulaView.vue'
import { isWebAddress, linkTarget } from '../linkTarget'
import { PENDING_ADDRESS } from '../reading/closeInlineMarks'
import { inlineDirection, linesOf, textStart, tokensWithin } from '../syntax/inlineDirection'
import { plainText } from '../syntax/plainText'
import { isStoredPicture } from './storedPicture'
import TableFrame from './TableFrame.vue'
import { paragraphDirection, wordsIn } from './wordsIn'

export interface Look {
  isDark: boolean
  plainCode: boolean
  /** The last block of an answer that is still being written. */
  isGrowing?: boolean
  /** The answer was streamed while on screen. */
  isRevealed?: boolean
  /** Each word is an element, so that it can fade in by itself. */
  isSliced?: boolean
  /** The direction of the answer as a whole. */
  direction?: Direction
  /** The tokens are items of a list whose items are paragraphs. */
  isLoose?: boolean
}

/** The rows of a table or list, which are drawn apart from its own tokens. */
interface Body {
  nodes: VNodeArrayChildren
  /** The direction of the table with its rows. */
  direction?: Direction
}

interface Surroundings {
  /** The direction of the nearest element that has one. */
  direction?: Direction
  isInLink?: boolean
  /** In lists, tables and paragraphs of several lines, all texts are aligned to one side. */
  isOnOneSide?: boolean
  /** There is nothing but one text in its line, item or cell. */
  isWhole?: boolean
}

type Attributes = Record<string, unknown> & { dir?: Direction }

/**
 * Splits streamed text into nodes of up to three words, so that only the last node changes and a selection
 * before it is kept. Also splits scripts without spaces.
 */
const FEW_WORDS = /(?:\S{1,24}\s*){1,3}|\s+/gu
const ONE_WORD = /\S+\s*|\s+/gu

/** Renders tokens as VNodes. Text from models is never parsed as HTML. */
export function renderTokens(
  tokens: readonly Token[],
  look: Look,
  around: Surroundings,
  body?: Body,
): VNodeArrayChildren {
  const root = { attributes: {} as Attributes, children: [] as VNodeArrayChildren, around, token: tokens[0]! }
  const opened = [root]
  tokens.forEach((token, index) => {
    const parent = opened.at(-1)!
    if (token.nesting === 1) {
      const attributes = attributesOf(tokens, index, look, parent.around)
      if (index === 0 && body?.direction) Object.assign(attributes, inDirection(body.direction))
      opened.push({
        token,
        attributes,
        children: [],
        around: {
          direction: attributes.dir ?? parent.around.direction,
          isInLink: parent.around.isInLink || token.type === 'link_open',
          isOnOneSide: parent.around.isOnOneSide || /^(?:list_item|t[hd])_open$/.test(token.type),
        },
      })
    } else if (token.nesting === -1) {
      opened.pop()
      if (body && opened.length === 1) append(parent.children, body.nodes)
      append(opened.at(-1)!.children, renderElement(parent.token, parent.attributes, parent.children, look))
    } else {
      append(parent.children, renderLeaf(token, look, parent.around))
    }
  })
  return root.children
}

/** Groups of 100 lines, so that the browser can skip those off screen. */
export function renderSource(source: string) {
  const hundreds = source
    .trimEnd()
    .match(/(?:[^\n]*(?:\n|$)){1,100}/g)!
    .filter(Boolean)
  const children = hundreds.map((lines) => h('span', withWordBreaks(lines)))
  return h('p', { class: 'answer-source', dir: 'auto' }, children)
}

/** Spreading thousands of nodes into `push` would overflow the stack. */
function append(target: VNodeArrayChildren, nodes: VNodeArrayChildren) {
  for (const node of nodes) target.push(node)
}

function renderElement(
  token: Token,
  attributes: Attributes,
  children: VNodeArrayChildren,
  look: Look,
): VNodeArrayChildren {
  if (isUnwrapped(token, look)) return children
  if (token.type === 'link_open') {
    const address = token.attrGet('href') ?? ''
    if (address === PENDING_ADDRESS) return [h('a', children)]
    const target = linkTarget(address)
    if (!target) return children
    return [
      link(target, { ...attributes, title: token.attrGet('title') }, children.length ? children : address),
    ]
  }
  const element = h(token.tag, attributes, children)
  return [token.type === 'table_open' ? h(TableFrame, { dir: attributes.dir }, () => element) : element]
}

/** Items of tight lists have no paragraph. */
const isUnwrapped = (token: Token, look: Look) => token.hidden && !(look.isLoose && token.level === 2)

function renderLeaf(token: Token, look: Look, around: Surroundings): VNodeArrayChildren {
  switch (token.type) {
    case 'inline':
      return renderInline(token, look, around)
    case 'text':
      return renderText(token.content, look, around)
    case 'softbreak':
    case 'hardbreak':
      return [h('br')]
    case 'hr':
      return [h('hr')]
    case 'code_inline':
      return [h(PlainCode, { code: token.content })]
    case 'task':
      return [renderTask(token)]
    case 'math_inline':
    case 'math_block':
      return [
        h(FormulaView, { tex: token.content, isBlock: token.block, punctuation: token.info, ...token.meta }),
      ]
    case 'image':
      return [renderPicture(token, around)]
    case 'fence':
    case 'code_block':
      return [renderCode(token, look)]
    case 'source':
      return [renderSource(token.content)]
    default:
      return token.content ? [token.content] : []
  }
}

function renderInline(token: Token, look: Look, around: Surroundings): VNodeArrayChildren {
  const lines = linesOf(token)
  const isOnOneSide = around.isOnOneSide || lines.length > 1
  return lines.flatMap((line) => renderLine(line, look, { ...around, isOnOneSide }))
}

function renderLine(tokens: Token[], look: Look, around: Surroundings): VNodeArrayChildren {
  const start = textStart(tokens)
  const own = { ...around, isWhole: tokens.length === start + 1 }
  const direction = around.isOnOneSide
    ? textDirection(wordsIn([{ children: tokens }]), around.direction)
    : undefined
  if (!around.direction || !direction || direction === around.direction) {
    return renderTokens(tokens, look, own)
  }
  const text = renderTokens(tokens.slice(start), look, { ...own, direction })
  return [...renderTokens(tokens.slice(0, start), look, around), h('bdi', inDirection(direction), text)]
}

function renderText(text: string, look: Look, { direction, isWhole }: Surroundings): VNodeArrayChildren {
  const split = isWhole ? splitWhole : splitRuns
  return split(text, direction).flatMap((run): VNodeArrayChildren => {
    if (run.class) return [h('span', { class: run.class }, withWordBreaks(run.text))]
    return withWordBreaks(run.text, (words) => renderWords(words, look))
  })
}

function renderWords(words: string, { isRevealed, isSliced }: Look): VNodeArrayChildren {
  if (isSliced) return (words.match(ONE_WORD) ?? []).map((word) => h('span', { class: 'answer-slice' }, word))
  return (isRevealed && words.match(FEW_WORDS)) || [words]
}

function renderTask(token: Token) {
  const checked = token.attrGet('checked') !== null
  const icon = checked ? 'icon-[solar--check-square-bold]' : 'icon-[solar--stop-linear]'
  return h('input', { ...Object.fromEntries(token.attrs!), checked, class: icon })
}

function renderCode(token: Token, { isDark, plainCode }: Look) {
  const info = token.info.trim()
  const isOpen = Boolean(token.meta?.isOpen)
  // The last line break belongs to the fence.
  const code = token.content.replace(/\n$/, '')
  if (plainCode) {
    const label = languageTitle(parseFenceInfo(info).language)
    return withDirectives(h('pre', { dir: 'ltr' }, h(PlainCode, { code })), [[vScrollFocus, label]])
  }
  if (/^mermaid\b/i.test(info)) return h(DiagramBlock, { text: code, isOpen, isDark })
  return h(CodeBlock, { node: { code, language: info, loading: isOpen } })
}

/** External images aren't loaded, since their URL could leak data from the answer. */
function renderPicture(token: Token, { isInLink }: Surroundings) {
  const source = token.attrGet('src') ?? ''
  const address = linkTarget(source)
  const description = plainText(token.children ?? [])
  if (!address || !isWebAddress(address)) return description
  if (isStoredPicture(address)) return h('img', { src: address, alt: description, loading: 'lazy' })
  const text = description || address
  return isInLink ? text : link(address, { title: token.attrGet('title') }, text)
}

const link = (href: string, attributes: Attributes, children: VNodeArrayChildren | string) =>
  h('a', { href, ...attributes, target: '_blank', rel: 'noopener noreferrer' }, children)

const inDirection = (dir?: Direction) => ({ dir, lang: dir && languageOf(dir) })

function attributesOf(
  tokens: readonly Token[],
  index: number,
  look: Look,
  { direction, isOnOneSide }: Surroundings,
): Attributes {
  const token = tokens[index]!
  const ownDirection = () => {
    if (isOnOneSide) return {}
    return inDirection(textDirection(wordsIn(tokensWithin(tokens, index)), look.direction, true))
  }
  switch (token.type) {
    case 'paragraph_open':
      if (isUnwrapped(token, look) || isOnOneSide) return {}
      return inDirection(paragraphDirection(tokens, index, look.direction, token.level > 0 || look.isGrowing))
    case 'list_item_open':
      return { class: token.attrGet('class') }
    case 'heading_open':
      // Below the page's title and the name of who has written the answer.
      return { ...ownDirection(), 'aria-level': Math.min(6, Number(token.tag.slice(1)) + 2) }
    case 'blockquote_open':
    case 'table_open':
      return ownDirection()
    case 'strong_open':
    case 'em_open':
    case 's_open':
    case 'mark_open':
    case 'link_open':
      return { dir: inlineDirection(tokens, index, direction) }
    case 'ordered_list_open':
      return { start: token.attrGet('start') }
    case 'th_open':
    case 'td_open':
      return {
        class: isLong(tokensWithin(tokens, index)) && 'answer-cell-long',
        style: token.attrGet('style'),
      }
    default:
      return {}
  }
}

/** Such a cell gets a column of more than a word. */
const isLong = (tokens: Iterable<Token>) => plainText([...tokens]).length > 20
