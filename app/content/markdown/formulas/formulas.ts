import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import type { FormulaAnswer, FormulaRequest } from './formulaWorker'

type Typeset = (tex: string, isDisplay: boolean) => Promise<string | null>

const REMEMBERED = 500
const FONTS = ['1em KaTeX_Main', 'italic 1em KaTeX_Math', '1em KaTeX_Size1', '1em KaTeX_Size2']
const typesetFormulas = new Map<string, string | null>()
let worker: Promise<Typeset> | undefined

/** Returns a cached result, so that a formula keeps its height when it scrolls back into view. */
export function rememberedFormula(tex: string, isDisplay: boolean): string | null | undefined {
  return typesetFormulas.get(`${isDisplay}${tex}`)
}

/** Preloads the typesetter. */
export function prepareFormulas() {
  worker ??= startWorker()
  // `requestFormula` handles the failure.
  worker.catch(() => {})
}

/** Typesets a formula in a shared worker. Null if it is invalid. */
export async function requestFormula(tex: string, isDisplay: boolean): Promise<string | null> {
  const remembered = rememberedFormula(tex, isDisplay)
  if (remembered !== undefined) return remembered
  const html = await typesetSomewhere(tex, isDisplay)
  if (typesetFormulas.size >= REMEMBERED) typesetFormulas.delete(typesetFormulas.keys().next().value!)
  typesetFormulas.set(`${isDisplay}${tex}`, html)
  return html
}

async function typesetSomewhere(tex: string, isDisplay: boolean): Promise<string | null> {
  worker ??= startWorker()
  try {
    const typeset = await worker
    return await typeset(tex, isDisplay)
  } catch (error) {
    console.warn('[markdown] optional peer setup failed; math falls back to main-thread rendering', error)
    const { typesetFormula } = await loadWithRetry(() => import('./typesetFormula'))
    return typesetFormula(tex, isDisplay)
  }
}

async function startWorker(): Promise<Typeset> {
  await loadWithRetry(() => import('katex/dist/katex.min.css'))
  const fonts = Promise.allSettled(FONTS.map((font) => document.fonts.load(font)))
  const thread = new Worker(new URL('./formulaWorker.ts', import.meta.url), { type: 'module' })
  const waiting = new Map<
    number,
    { resolve: (html: string | null) => void; reject: (error: unknown) => void }
  >()
  let lastId = 0

  thread.addEventListener('message', ({ data: { id, html } }: MessageEvent<FormulaAnswer>) => {
    waiting.get(id)?.resolve(html)
    waiting.delete(id)
  })
  thread.addEventListener('error', (event) => {
    thread.terminate()
    // It may have failed before the first formula. The next one starts it anew.
    worker = undefined
    for (const { reject } of waiting.values()) reject(event)
    waiting.clear()
  })
  return async (tex, isDisplay) => {
    const html = await new Promise<string | null>((resolve, reject) => {
      const id = ++lastId
      waiting.set(id, { resolve, reject })
      thread.postMessage({ id, tex, isDisplay } satisfies FormulaRequest)
    })
    // Without them, the formula would change its size.
    await fonts
    return html
  }
}
