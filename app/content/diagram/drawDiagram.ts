import mermaid from 'mermaid'
import { cleanDrawing, LABEL_TAGS, MATH_TAGS } from './cleanDrawing'
import { DIAGRAM_FONT_STACK, rewriteDiagramInit } from './diagramTheme'

/**
 * Round corners, and a background for edge labels, so that the line doesn't cross them out. Each label has its
 * own direction. Safari measures labels too small when the page is zoomed.
 */
const OWN_STYLES =
  '.node rect, .cluster rect, rect.actor, rect.note { rx: 8px; ry: 8px } foreignObject { overflow: visible } .edgeLabel p { box-shadow: 0 0 0 4px var(--page) } p, text { unicode-bidi: plaintext }'
/** Minimum scale. Larger diagrams scroll. */
const SMALLEST_SCALE = 0.7
/** Front matter or a directive. */
const OWN_SETTINGS = /^---|%%\{/
let lastId = 0

mermaid.initialize({
  startOnLoad: false,
  securityLevel: 'strict',
  suppressErrorRendering: true,
  themeCSS: OWN_STYLES,
  // Labels are measured in the frame before the drawing is cleaned.
  dompurifyConfig: { ALLOWED_TAGS: [...LABEL_TAGS, ...MATH_TAGS], FORBID_ATTR: ['style'] },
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
  const themed = await withPalette(text.trimStart(), isDark)
  // Without the font the words are measured, and then shown, in the next one of the stack.
  await document.fonts.load(`1em ${DIAGRAM_FONT_STACK}`, text).catch(() => {})
  const { svg } = await mermaid.render(`diagram-${++lastId}`, themed)
  const drawing = cleanDrawing(svg)
  if (!drawing) throw new Error('Nothing is left of the drawing')
  drawing.style.minWidth = `${Number.parseFloat(drawing.style.maxWidth) * SMALLEST_SCALE}px`
  drawing.style.height = 'auto'
  return drawing.outerHTML
}

/** The palette goes last, where it overrides a standard theme and keeps the diagram's other settings. */
async function withPalette(text: string, isDark: boolean): Promise<string> {
  const own = OWN_SETTINGS.test(text) ? (await mermaid.parse(text)).config : {}
  const init = { theme: own.theme ?? (isDark ? 'dark' : 'default'), themeVariables: own.themeVariables }
  return `${text}\n${rewriteDiagramInit(`%%{init: ${JSON.stringify(init)}}%%`)}`
}
