import mermaid from 'mermaid'
import { DIAGRAM_FONT_STACK, rewriteDiagramInit } from './diagramTheme'

const FORBIDDEN_IN_LABELS = [
  'img',
  'image',
  'picture',
  'source',
  'video',
  'audio',
  'iframe',
  'object',
  'embed',
  'input',
  'style',
  'svg',
]
/** A line keeps its distance from the word on it, or it seems to strike it out. */
const CLEAR_LABELS =
  '.edgeLabel foreignObject { overflow: visible } .edgeLabel p { box-shadow: 0 0 0 4px var(--page) }'
let lastId = 0

mermaid.initialize({
  startOnLoad: false,
  securityLevel: 'strict',
  suppressErrorRendering: true,
  themeCSS: CLEAR_LABELS,
  dompurifyConfig: {
    FORBID_TAGS: FORBIDDEN_IN_LABELS,
    FORBID_ATTR: ['style', 'src', 'srcset', 'background'],
  },
  // What a diagram's own directive may not change.
  secure: [
    'secure',
    'securityLevel',
    'startOnLoad',
    'maxTextSize',
    'maxEdges',
    'suppressErrorRendering',
    'dompurifyConfig',
    'themeCSS',
  ],
})

/** Draws a diagram that a model wrote. Rejects when the text isn't one. */
export async function drawDiagram(text: string, isDark: boolean): Promise<string> {
  const themed = rewriteDiagramInit(withTheme(withoutAddresses(text), isDark))
  // Without the font the words are measured, and then shown, in the next one of the stack.
  await document.fonts.load(`1em ${DIAGRAM_FONT_STACK}`, text).catch(() => {})
  const { svg } = await mermaid.render(`diagram-${++lastId}`, themed)
  return finish(svg)
}

/**
 * A diagram can name pictures in many ways, and a picture is fetched while it is drawn. An invisible character
 * (one that the renderer doesn't strip) keeps every address from being one; as a label it still reads the same.
 */
export function withoutAddresses(text: string): string {
  return text
    .replaceAll('\t', '  ')
    .replace(/\b(https?|ftp|wss?|data|blob|javascript):/gi, '$1\u2060:')
    .replace(/[\\/](?=[\\/])|\\(?=[xu\da-f])|%(?=[\da-f]{2})|&(?=#|tab;|newline;)/gi, '$&\u2060')
}

/** So far a drawing shrinks to fit: its words stay large enough to read, and the rest scrolls. */
const SMALLEST_SCALE = 0.7

/** Entities are read only in the finished drawing, so it is looked through once more: nothing in it leads outside. */
function finish(svg: string): string {
  const { body } = new DOMParser().parseFromString(svg, 'text/html')
  for (const element of body.querySelectorAll('*')) {
    for (const { name, value } of [...element.attributes]) {
      const isReference = /(^|:)(href|src|srcset)$/.test(name) && !value.startsWith('#')
      if (isReference || /url\((?!["']?#)/i.test(value)) element.removeAttribute(name)
    }
  }
  const drawing = body.querySelector('svg')
  if (drawing) {
    drawing.style.minWidth = `${Number.parseFloat(drawing.style.maxWidth) * SMALLEST_SCALE}px`
    drawing.style.height = 'auto'
  }
  return body.innerHTML
}

function withTheme(text: string, isDark: boolean): string {
  if (/^\s*%%\{/.test(text)) return text
  const frontMatter = /^\s*---\n[\s\S]*?\n---[^\n]*\n/.exec(text)?.[0] ?? ''
  return `${frontMatter}%%{init: {"theme":"${isDark ? 'dark' : 'default'}"}}%%\n${text.slice(frontMatter.length)}`
}
