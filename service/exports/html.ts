import { readFileSync } from 'node:fs'
import { isWebAddress, linkTarget } from '../../app/content/markdown/linkTarget'
import { plainText } from '../../app/content/markdown/syntax/plainText'
import { splitCode } from '../../app/ui/text/splitCode'
import { splitLine, splitWhole, type TextRun } from '../../app/ui/text/splitRuns'
import { type Direction, textDirection } from '../../app/ui/text/textDirection'
import { isPersian } from '../isPersian'
import { answerParser, parseAnswer } from './answerMarkdown'
import type { ExportedMessage } from './exportMessages'
import type { Formula, Typeset } from './formulas'
import { yieldToEventLoop } from './yieldToEventLoop'

const { renderer, utils, options } = answerParser
const { escapeHtml } = utils

renderer.rules.text = (tokens, index) => toSpans(tokens[index]!.meta)

renderer.rules.code_inline = (tokens, index) => toCode(tokens[index]!.content)
renderer.rules.fence = renderer.rules.code_block = (tokens, index) =>
  `<pre>${toCode(tokens[index]!.content)}</pre>\n`

// Unsafe links are written as text.
renderer.rules.link_open = (tokens, index) => {
  const link = tokens[index]!
  const address = linkTarget(link.attrGet('href') ?? '')
  const direction = link.attrGet('dir')
  return `<a${address ? ` ${linkTo(address)}` : ''}${direction ? ` dir="${direction}"` : ''}>`
}

renderer.rules.math_inline = renderer.rules.math_block = (tokens, index) => {
  const { content, meta, info } = tokens[index]!
  const formula: Formula | null = meta.formula
  if (!formula) return toCode(content)
  const { svg, width, ascent, descent } = formula
  const size = `width:${width}em;height:${ascent + descent}em;vertical-align:${-descent}em`
  // As an image, it can't contain links or load external content.
  const source = `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`
  const drawing = `<img src="${source}" alt="${escapeHtml(content)}" style="${size}">`
  return meta.isDisplay ? `<span class="formula">${drawing}${escapeHtml(info)}</span>` : drawing
}

// Images become links, since opening the file would load them from third-party servers.
renderer.rules.image = (tokens, index) => {
  const picture = tokens[index]!
  const address = linkTarget(picture.attrGet('src') ?? '')
  const description = plainText(picture.children ?? [])
  return address && isWebAddress(address) ? toLink(description || address, address) : escapeHtml(description)
}

/** Text processors know only `dir`, which in browsers would isolate the run from the brackets around it. */
const STYLE = `
.ltr-run { unicode-bidi: normal; }
${readFileSync(new URL('../../app/ui/text/runs.css', import.meta.url), 'utf8')}
:root { color-scheme: light dark; font: 16px/1.7 Vazirmatn, system-ui, sans-serif; }
body { max-width: 46rem; margin: 3rem auto; padding: 0 1.25rem; overflow-wrap: break-word; }
article { padding-block: 1.25rem; border-top: 1px solid color-mix(in srgb, currentColor 18%, transparent); }
article > h2:first-child { margin: 0; font-size: .875rem; opacity: .65; }
.question { white-space: pre-wrap; unicode-bidi: plaintext; }
.formula { display: block; margin-block: 1rem; text-align: center; } img { max-width: 100%; font-size: 1.15em; }
@media (prefers-color-scheme: dark) { img { filter: invert(1) hue-rotate(180deg); } }
pre { overflow: auto; white-space: pre-wrap; padding: 1rem; border-radius: .75rem; background: color-mix(in srgb, currentColor 7%, transparent); }
pre, code { direction: ltr; unicode-bidi: isolate; text-align: left; }
blockquote { margin-inline: 0; padding-inline-start: 1rem; border-inline-start: 3px solid color-mix(in srgb, currentColor 25%, transparent); }
:lang(fa) ol:dir(rtl) { list-style-type: persian; } .task-item { list-style: none; } [dir=rtl] em { font-style: normal; }
table { display: block; overflow: auto; margin-block: 1rem; border-collapse: collapse; }
td, th { padding: .35rem .75rem; border: 1px solid color-mix(in srgb, currentColor 18%, transparent); text-align: start; }
@media print {
  body { max-width: none; padding: 0; } td a { overflow-wrap: anywhere; }
  table { display: table; font-size: .75em; } td, th { padding: .2rem .3rem; }
}`

export async function toHtml(
  title: string,
  messages: ExportedMessage[],
  typeset: Typeset,
  around?: Direction,
) {
  const articles: string[] = []
  for (const message of messages) {
    articles.push(await toArticle(message, typeset, around))
    await yieldToEventLoop()
  }
  return `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${escapeHtml(title)}</title>
<style>${STYLE}</style>
</head>
<body>
${toName(title, 'h1')}
${articles.join('\n')}
</body>
</html>
`
}

async function toArticle(
  { author, role, content, files }: ExportedMessage,
  typeset: Typeset,
  around?: Direction,
) {
  const { direction = 'ltr', html } =
    role === 'USER' ? toQuestion(content, around) : await toAnswer(content, typeset, around)
  const language = direction === 'rtl' && isPersian(content) ? ' lang="fa"' : ''
  const list = files.map(({ name, url }) => `<li><a ${linkTo(url)}>${toName(name)}</a></li>`).join('')
  return `<article dir="${direction}"${language}><h2>${toName(author)}</h2>${html}${list && `<ul>${list}</ul>`}</article>`
}

function toQuestion(content: string, around?: Direction) {
  const direction = textDirection(content, around) ?? around
  const lines = content.split('\n').map((line) => toSpans(splitLine(line, direction ?? 'ltr')))
  return { direction, html: content && `<p class="question">${lines.join('<br>')}</p>` }
}

async function toAnswer(content: string, typeset: Typeset, around?: Direction) {
  const { tokens, direction } = await parseAnswer(content, typeset, around)
  return { direction, html: renderer.render(tokens, options, {}) }
}

/** A title or the name of a person, model or file, in its own direction. */
function toName(name: string, tag = 'bdi') {
  const direction = textDirection(name) ?? 'ltr'
  return `<${tag} dir="${direction}">${toSpans(splitWhole(name, direction))}</${tag}>`
}

const toSpans = (runs: TextRun[]) =>
  runs
    .map(({ text, class: kind }) =>
      kind
        ? `<span class="${kind}"${kind.startsWith('ltr') ? ' dir="ltr"' : ''}>${escapeHtml(text)}</span>`
        : escapeHtml(text),
    )
    .join('')

function toCode(code: string) {
  const parts = splitCode(code).map((part) =>
    typeof part === 'string' ? escapeHtml(part) : `<span dir="rtl">${toSpans(part)}</span>`,
  )
  return `<code>${parts.join('')}</code>`
}

const toLink = (text: string, address: string) => `<a ${linkTo(address)}>${escapeHtml(text)}</a>`

const linkTo = (address: string) => `href="${escapeHtml(address)}" target="_blank" rel="noopener noreferrer"`
