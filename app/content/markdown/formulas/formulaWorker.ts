import { typesetFormula } from './typesetFormula'

export interface FormulaRequest {
  id: number
  tex: string
  isDisplay: boolean
}

export interface FormulaAnswer {
  id: number
  html: string | null
}

addEventListener('message', async ({ data: { id, tex, isDisplay } }: MessageEvent<FormulaRequest>) => {
  postMessage({ id, html: await typesetFormula(tex, isDisplay) } satisfies FormulaAnswer)
})
