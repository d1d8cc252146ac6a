import type { JSONContent } from '@tiptap/core'
import { type FunctionalComponent, h, type VNode } from 'vue'
import MentionChip from '../composer/MentionChip.vue'

type Mark = NonNullable<JSONContent['marks']>[number]

const TAGS: Record<string, string> = {
  paragraph: 'p',
  blockquote: 'blockquote',
  bulletList: 'ul',
  orderedList: 'ol',
  listItem: 'li',
  codeBlock: 'pre',
  hardBreak: 'br',
  horizontalRule: 'hr',
  bold: 'strong',
  italic: 'em',
  strike: 's',
  underline: 'u',
  code: 'code',
}
const SAFE_LINK = /^(https?|mailto):/i

/** Draws an editor document from known nodes and marks only; its HTML is never trusted. */
export const SentDocument: FunctionalComponent<{ json: JSONContent }> = ({ json }) =>
  h('div', { class: 'bench-bubble' }, json.content?.map(drawNode))
SentDocument.props = ['json']

function drawNode({ type = '', text = '', attrs, marks = [], content }: JSONContent): VNode | string {
  if (type === 'text') return marks.reduce<VNode | string>(applyMark, text)
  if (type === 'mention') return h(MentionChip, { label: String(attrs?.label ?? attrs?.id) })
  const tag = type === 'heading' ? `h${attrs?.level === 2 ? 2 : 3}` : TAGS[type]
  return h(tag ?? 'div', { start: attrs?.start }, content?.map(drawNode))
}

function applyMark(inner: VNode | string, { type, attrs }: Mark): VNode {
  if (type === 'link' && SAFE_LINK.test(attrs?.href)) {
    return h('a', { href: attrs?.href, target: '_blank', rel: 'noopener noreferrer' }, [inner])
  }
  return h(TAGS[type] ?? 'span', [inner])
}
