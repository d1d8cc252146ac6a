import MarkdownIt from 'markdown-it'
import type { ExportedMessage } from './exportMessages'

const markdown = new MarkdownIt({ html: false, linkify: true })
const { escapeHtml } = markdown.utils

// A picture would be fetched from its author's server when the file is opened, so it becomes a link.
markdown.renderer.rules.image = (tokens, index) => {
  const picture = tokens[index]!
  const address = picture.attrGet('src') ?? ''
  return `<a href="${escapeHtml(address)}" rel="noreferrer">${escapeHtml(picture.content || address)}</a>`
}

const STYLE = `
:root { color-scheme: light dark; font: 16px/1.7 Vazirmatn, system-ui, sans-serif; }
body { max-width: 46rem; margin: 3rem auto; padding: 0 1.25rem; }
article { padding-block: 1.25rem; border-top: 1px solid color-mix(in srgb, currentColor 18%, transparent); }
h2 { margin: 0; font-size: .875rem; opacity: .65; }
pre { overflow: auto; padding: 1rem; border-radius: .75rem; background: color-mix(in srgb, currentColor 7%, transparent); }
pre, code { direction: ltr; unicode-bidi: isolate; text-align: left; }
table { border-collapse: collapse; } td, th { padding: .35rem .75rem; border: 1px solid color-mix(in srgb, currentColor 18%, transparent); }`

export const toHtml = (title: string, messages: ExportedMessage[]) => `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title>
<style>${STYLE}</style>
</head>
<body>
<h1 dir="auto">${escapeHtml(title)}</h1>
${messages.map(toArticle).join('\n')}
</body>
</html>
`

/** Every block finds its own direction, since a conversation may change its language. */
function toArticle({ author, content }: ExportedMessage) {
  const body = markdown.render(content).replace(/<(p|h\d|ul|ol|table|blockquote)>/g, '<$1 dir="auto">')
  return `<article><h2 dir="auto">${escapeHtml(author)}</h2>${body}</article>`
}
