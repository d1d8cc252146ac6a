import type Token from 'markdown-it/lib/token.mjs'
import { type FunctionalComponent, h, type VNodeArrayChildren } from 'vue'
import CodeBlock from '../code/CodeBlock.vue'
import DiagramBlock from '../diagram/DiagramBlock.vue'
import type { AnswerBlock as Block } from './answerReader'
import { PENDING_ADDRESS } from './closeInlineMarks'
import FormulaView from './FormulaView.vue'
import { isWebAddress, linkTarget } from './linkTarget'
import { isStoredPicture } from './storedPicture'
import { type Direction, textDirection } from './textDirection'
import { wordsIn } from './wordsIn'

interface Props {
  block: Block
  isDark: boolean
  plainCode: boolean
  /** The last block of an answer that is still being written. */
  isGrowing: boolean
  /** The answer was seen coming in. */
  isRevealed?: boolean
  /** The direction of the answer as a whole. */
  direction?: Direction
}

/**
 * In an answer that comes in, every three words are a text node of their own: while a paragraph grows only its last
 * one is written again, so that words selected before it stay selected. Scripts without spaces are cut as well.
 */
const FEW_WORDS = /\s*(?:\S{1,24}\s*){1,3}/gu

type Attributes = Record<string, unknown>

/** Draws one block of an answer as elements: no text from a model is ever read as HTML. */
export const AnswerBlock: FunctionalComponent<Props> = (props) => renderTokens(props.block.tokens, props)
AnswerBlock.props = ['block', 'isDark', 'plainCode', 'isGrowing', 'isRevealed', 'direction']

function renderTokens(tokens: readonly Token[], props: Props): VNodeArrayChildren {
  const levels: VNodeArrayChildren[] = [[]]
  const opened: { token: Token; attributes: Attributes }[] = []
  tokens.forEach((token, index) => {
    if (token.nesting === 1) {
      opened.push({ token, attributes: attributesOf(token, tokens, index, props) })
      levels.push([])
    } else if (token.nesting === -1) {
      const children = levels.pop()!
      const { token: opener, attributes } = opened.pop()!
      levels.at(-1)!.push(...renderElement(opener, attributes, children))
    } else {
      levels.at(-1)!.push(...renderLeaf(token, props))
    }
  })
  return levels[0]!
}

function renderElement(
  token: Token,
  attributes: Attributes,
  children: VNodeArrayChildren,
): VNodeArrayChildren {
  if (token.hidden) return children
  if (token.type === 'link_open') {
    const address = token.attrGet('href') ?? ''
    const target = linkTarget(address)
    if (address === PENDING_ADDRESS) return [h('a', children)]
    // An address without a scheme would lead into this application.
    if (!target || !/^(https?|mailto):/i.test(target)) return children
    return [link(target, token.attrGet('title'), children)]
  }
  const element = h(token.tag, attributes, children)
  return token.type === 'table_open'
    ? [h('div', { class: 'answer-table', dir: attributes.dir }, [element])]
    : [element]
}

function renderLeaf(token: Token, props: Props): VNodeArrayChildren {
  switch (token.type) {
    case 'inline':
      return renderTokens(token.children ?? [], props)
    case 'text':
      return (props.isRevealed && token.content.match(FEW_WORDS)) || [token.content]
    case 'softbreak':
    case 'hardbreak':
      return [h('br')]
    case 'hr':
      return [h('hr')]
    case 'code_inline':
      return [h('code', { dir: 'ltr' }, token.content)]
    case 'task':
      return [h('input', { type: 'checkbox', disabled: true, checked: token.attrGet('checked') !== null })]
    case 'math_inline':
    case 'math_block':
      return [h(FormulaView, { tex: token.content.trim(), isBlock: token.block, isOpen: props.block.isOpen })]
    case 'image':
      return [renderPicture(token)]
    case 'fence':
    case 'code_block':
      return [renderCode(token, props)]
    default:
      return token.content ? [token.content] : []
  }
}

function renderCode(token: Token, { block, isDark, plainCode }: Props) {
  const info = token.info.trim()
  // The last line break belongs to the fence.
  const code = token.content.replace(/\n$/, '')
  if (plainCode) return h('pre', { dir: 'ltr' }, h('code', code))
  if (/^mermaid\b/i.test(info)) return h(DiagramBlock, { text: code, isOpen: block.isOpen, isDark })
  return h(CodeBlock, { node: { code, language: info, loading: block.isOpen } })
}

/** Loading a picture from an outside address would tell that address whatever the answer put into it. */
function renderPicture(token: Token) {
  const address = linkTarget(token.attrGet('src') ?? '')
  const text = token.content || address || ''
  if (!address || !isWebAddress(address)) return text
  return isStoredPicture(address)
    ? h('img', { src: address, alt: token.content, loading: 'lazy' })
    : link(address, token.attrGet('title'), text)
}

const link = (href: string, title: string | null, children: VNodeArrayChildren | string) =>
  h('a', { href, title, target: '_blank', rel: 'noopener noreferrer' }, children)

function attributesOf(token: Token, tokens: readonly Token[], index: number, props: Props): Attributes {
  const directionOf = (isPart: boolean) =>
    textDirection(wordsIn(tokensWithin(tokens, index)), props.direction, isPart || props.isGrowing)
  switch (token.type) {
    case 'paragraph_open':
      return { dir: directionOf(token.level > 0) }
    case 'list_item_open':
      return { class: token.attrGet('class'), dir: directionOf(true) }
    case 'heading_open':
    case 'blockquote_open':
    case 'table_open':
      return { dir: directionOf(true) }
    case 'ordered_list_open':
      return { start: token.attrGet('start') }
    case 'th_open':
    case 'td_open':
      return { class: cellClass(token) }
    default:
      return {}
  }
}

function tokensWithin(tokens: readonly Token[], open: number): readonly Token[] {
  let end = open + 1
  while (end < tokens.length && tokens[end]!.level > tokens[open]!.level) end++
  return tokens.slice(open + 1, end)
}

/** "Left" in a table means the side where its lines begin. */
function cellClass(token: Token): string | undefined {
  const align = /text-align:(\w+)/.exec(token.attrGet('style') ?? '')?.[1]
  return align === 'right' ? 'answer-cell-end' : align === 'center' ? 'answer-cell-center' : undefined
}
