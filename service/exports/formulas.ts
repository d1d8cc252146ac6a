import { init } from 'mathjax'

/** A drawing that needs no fonts and no styles of its own. */
export interface Formula {
  svg: string
  /** In units of the font's size. */
  width: number
  ascent: number
  descent: number
}

let typesetter: ReturnType<typeof init> | undefined

/** Null when the formula isn't valid. */
export async function typesetFormula(tex: string, isDisplay: boolean): Promise<Formula | null> {
  typesetter ??= init({
    loader: { load: ['input/tex-full', 'output/svg'] },
    // Links and styles of a model's choice.
    tex: { packages: { '[-]': ['html', 'require'] } },
    svg: { fontCache: 'none' },
  })
  const { tex2svg, startup } = await typesetter
  // One element for the whole text, so that Arabic letters join. Its width is only guessed.
  startup.output.options.mtextFont = /\p{sc=Arabic}/u.test(tex) ? 'inherit' : ''
  const svg = startup.adaptor.innerHTML(tex2svg(tex, { display: isDisplay }))
  const box = /viewBox="\S+ (\S+) (\S+) (\S+)"/.exec(svg)
  if (!box || svg.includes('data-mjx-error')) return null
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
