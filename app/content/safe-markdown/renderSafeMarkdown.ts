import type Token from 'markdown-it/lib/token.mjs'
import { linkTarget } from '../markdown/linkTarget'
import { createParser } from '../markdown/parser'

const parser = createParser({ html: true })
const { escapeHtml } = parser.utils
const escapeText = (text: string) => escapeHtml(text).replaceAll("'", '&#39;')
const { rules } = parser.renderer

rules.html_block = rules.html_inline = (tokens, index) => escapeText(tokens[index]!.content)
rules.image = (tokens, index, options, env) =>
  escapeText(parser.renderer.renderInlineAsText(tokens[index]!.children ?? [], options, env))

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

/** HTML that can be inserted as it is: raw HTML shows as text, links are safe, images are their text. */
export function renderSafeMarkdown(text: string): string {
  return parser.render(text)
}

const closingLink = (tokens: Token[], open: number) =>
  tokens.slice(open).find((token) => token.type === 'link_close')!
