import { parentPort } from 'node:worker_threads'
import { init } from 'mathjax'

/** A few macros can expand to a drawing of any size. */
const LONGEST_DRAWING = 500_000

const mathjax = await init({
  loader: { load: ['input/tex-full', 'output/svg'] },
  // Links and styles of a model's choice.
  tex: { packages: { '[-]': ['html', 'require'] } },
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
  // One element for the whole text, so that Arabic letters join. Its width is only guessed.
  if (/\p{sc=Arabic}/u.test(tex)) startup.output.options.mtextFont = 'inherit'
  const svg = startup.adaptor.innerHTML(mathjax.tex2svg(tex, { display: isDisplay }))
  // A picture would be read from this machine's disk.
  return svg.length > LONGEST_DRAWING || /data-mjx-error|<image/.test(svg) ? null : svg
}
