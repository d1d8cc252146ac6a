import { typesetFormula } from './typesetFormula'

export interface FormulaRequest {
  id: number
  tex: string
  isBlock: boolean
}

export interface FormulaAnswer {
  id: number
  html: string | null
}

addEventListener('message', ({ data: { id, tex, isBlock } }: MessageEvent<FormulaRequest>) => {
  postMessage({ id, html: typesetFormula(tex, isBlock) } satisfies FormulaAnswer)
})
