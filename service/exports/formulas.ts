import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import { fileOf } from './pdf/faces'

/** A drawing that needs no fonts and no styles of its own. */
export interface Formula {
  svg: string
  /** In units of the font's size. */
  width: number
  ascent: number
  descent: number
}

/** Null when the formula isn't valid, or the limit is reached. */
export type Typeset = (tex: string, isDisplay: boolean) => Promise<Formula | null>

const MEMORY_LIMIT_MB = 512

/** Formulas are programs that can run for hours, so every export has a thread of its own, with limits. */
export function startTypesetter(timeLimitMs = 30_000) {
  let worker: Worker | undefined
  let timeLeft = timeLimitMs

  const typeset: Typeset = async (tex, isDisplay) => {
    if (timeLeft <= 0) return null
    worker ??= new Worker(new URL('./typesetWorker.mjs', import.meta.url), {
      workerData: { font: fileOf('regular') },
      resourceLimits: { maxOldGenerationSizeMb: MEMORY_LIMIT_MB },
    })
    const start = performance.now()
    worker.postMessage({ tex, isDisplay })
    try {
      const [svg] = await once(worker, 'message', { signal: AbortSignal.timeout(Math.ceil(timeLeft)) })
      timeLeft -= performance.now() - start
      return svg && toFormula(svg)
    } catch {
      timeLeft = 0
      return null
    }
  }
  return { typeset, stop: () => void worker?.terminate() }
}

function toFormula(svg: string): Formula | null {
  const box = /viewBox="\S+ (\S+) (\S+) (\S+)"/.exec(svg)
  if (!box) return null
  const [top, width, height] = box.slice(1).map((length) => Number(length) / 1000) as [number, number, number]
  return {
    svg: svg
      .replace(/ (width|height)="[\d.]+ex"| style="vertical-align[^"]*"|<\/?a\b[^>]*>/g, '')
      // The lines of tables, which a style sheet would draw.
      .replace(/ data-(line|frame)=/g, ' fill="none" stroke-width="70"$&'),
    width,
    ascent: -top,
    descent: height + top,
  }
}
