import { parentPort, workerData } from 'node:worker_threads'
import { openSync } from 'fontkit'
import { init } from 'mathjax'

/** A few macros can expand to a drawing of any size. */
const LONGEST_DRAWING = 500_000

/** A text within a formula, or Arabic words outside of one. */
const WORDS =
  /\\(?:text\w*|[fhm]box|tag)\*? *\{(?:[^\{\}]|\{[^\{\}]*\})*\}|[\p{sc=Arabic}--\p{Nd}][[\p{sc=Arabic}\u200c ]--\p{Nd}]*/gv
const font = openSync(workerData.font)

const mathjax = await init({
  loader: { load: ['input/tex-full', 'output/svg'] },
  tex: {
    // Links and styles of a model's choice.
    packages: { '[-]': ['html', 'require'] },
    // Numbers in the margin would make the drawing as wide as an unknown page.
    macros: { tag: ['\\qquad(\\text{#1})', 1] },
  },
  svg: { fontCache: 'none' },
})

parentPort.on('message', ({ tex, isDisplay }) => {
  try {
    parentPort.postMessage(typeset(tex, isDisplay))
  } catch {
    // Nested too deeply.
    parentPort.postMessage(null)
  }
})

/** Null when the formula isn't valid. */
function typeset(tex, isDisplay) {
  const { startup } = mathjax
  // Forgets the definitions and labels of earlier formulas, as the screen does.
  startup.getComponents()
  startup.makeMethods()
  const { adaptor, output } = startup
  if (/\p{sc=Arabic}/u.test(tex)) {
    // One element for all words of a text, so that their letters join.
    tex = tex.replace(WORDS, (words) => (words[0] === '\\' ? words : `\\text{${words.trimEnd()}}`))
    output.options.mtextFont = 'inherit'
    const drawWords = output.unknownText.bind(output)
    output.unknownText = (words, variant) => {
      const element = drawWords(words, variant)
      const size = Number.parseFloat(adaptor.getAttribute(element, 'font-size'))
      // Browsers fit the words of another font into it.
      adaptor.setAttribute(element, 'textLength', (font.layout(words).advanceWidth / font.unitsPerEm) * size)
      adaptor.setAttribute(element, 'lengthAdjust', 'spacingAndGlyphs')
      return element
    }
    adaptor.nodeSize = (element) => [adaptor.getAttribute(element, 'textLength') / 1000, 0]
  }
  const svg = adaptor.innerHTML(mathjax.tex2svg(tex, { display: isDisplay }))
  // A picture would be read from this machine's disk.
  return svg.length > LONGEST_DRAWING || /data-mjx-error|<image/.test(svg) ? null : svg
}
