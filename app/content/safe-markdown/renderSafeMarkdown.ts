import type Token from 'markdown-it/lib/token.mjs'
import { splitLongWords } from '@/ui/text/longWords'
import { splitRuns } from '@/ui/text/splitRuns'
import { RIGHT_TO_LEFT, textDirection } from '@/ui/text/textDirection'
import { wordsIn } from '../markdown/drawing/wordsIn'
import { linkTarget } from '../markdown/linkTarget'
import { createParser } from '../markdown/syntax/parser'
import { plainText } from '../markdown/syntax/plainText'

const parser = createParser({ html: true })
const { escapeHtml } = parser.utils
const escapeText = (text: string) => escapeHtml(text).replaceAll("'", '&#39;')
const { rules } = parser.renderer

rules.html_block = rules.html_inline = (tokens, index) => escapeText(tokens[index]!.content)
rules.image = (tokens, index) => escapeText(plainText(tokens[index]!.children ?? []))

rules.text = (tokens, index, _options, { hasRightToLeft }) => {
  const { content } = tokens[index]!
  return (hasRightToLeft ? splitRuns(content) : [{ text: content }])
    .map((run) =>
      run.class
        ? `<span class="${run.class}">${escapeHtml(run.text)}</span>`
        : splitLongWords(run.text).map(escapeHtml).join('<wbr>'),
    )
    .join('')
}

// Most run as the whole text does; one in another language has its own direction.
rules.paragraph_open = rules.heading_open = (tokens, index, options, { direction }, renderer) => {
  const own = textDirection(wordsIn([tokens[index + 1]!]), direction)
  if (own && own !== direction) tokens[index]!.attrSet('dir', own)
  return renderer.renderToken(tokens, index, options)
}

rules.link_open = (tokens, index) => {
  const target = linkTarget(tokens[index]!.attrGet('href') ?? '')
  if (target === null) {
    closingLink(tokens, index).hidden = true
    return ''
  }
  const title = tokens[index]!.attrGet('title')
  const titleAttribute = title ? ` title="${escapeText(title)}"` : ''
  return `<a href="${escapeText(target)}"${titleAttribute} target="_blank" rel="noopener noreferrer nofollow ugc">`
}
rules.link_close = (tokens, index) => (tokens[index]!.hidden ? '' : '</a>')

// A table scrolls when it is wide, also by keyboard.
rules.table_open = () => '<table tabindex="0">\n'

/** HTML that can be inserted as it is: raw HTML shows as text, links are safe, images are their text. */
export function renderSafeMarkdown(text: string): string {
  try {
    return parser.render(text, { hasRightToLeft: RIGHT_TO_LEFT.test(text), direction: textDirection(text) })
  } catch (error) {
    console.warn('[markdown] a text could not be parsed and is shown as its source', error)
    return `<pre>${escapeText(text)}</pre>`
  }
}

function closingLink(tokens: Token[], open: number): Token {
  let at = open
  while (tokens[at]!.type !== 'link_close') at++
  return tokens[at]!
}
