/** Fills `public/fonts/`, from which the static pages take their fonts: `npx tsx scripts/static-fonts.ts`. */
import { copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
// @ts-expect-error It comes without types.
import subsetFont from 'subset-font'

const FONTS = [
  { family: 'Rubik', subset: 'latin' },
  { family: 'Vazirmatn', subset: 'arabic' },
]
const fileOf = (family: string, subset: string) =>
  `node_modules/@fontsource-variable/${family}/files/${family}-${subset}-wght-normal.woff2`

mkdirSync('public/fonts', { recursive: true })
for (const { family, subset } of FONTS) {
  const id = family.toLowerCase()
  copyFileSync(fileOf(id, subset), `public/fonts/${family}-${subset}.woff2`)
  copyFileSync(`node_modules/@fontsource-variable/${id}/LICENSE`, `public/fonts/${family}-LICENSE.txt`)
}

// The application needs only the marks of Vazirmatn's Latin file.
const ranges = /vazirmatn-punctuation[^}]*unicode-range: ([^;]+)/.exec(
  readFileSync('app/fonts.css', 'utf8'),
)![1]!
const marks = [...ranges.matchAll(/U\+(\w+)-(\w+)/g)].flatMap(([, first, last]) => {
  const start = Number.parseInt(first!, 16)
  return Array.from({ length: Number.parseInt(last!, 16) - start + 1 }, (_, index) =>
    String.fromCodePoint(start + index),
  )
})
const latin = readFileSync(fileOf('vazirmatn', 'latin'))
const punctuation = await subsetFont(latin, marks.join(''), { targetFormat: 'woff2' })
writeFileSync('app/vazirmatn-punctuation.woff2', punctuation)
