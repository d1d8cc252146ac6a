/** Fills `public/fonts/`, from which the static pages take their fonts: `npx tsx scripts/static-fonts.ts`. */
import { copyFileSync, mkdirSync } from 'node:fs'

const FONTS = [
  { family: 'Rubik', subset: 'latin' },
  { family: 'Vazirmatn', subset: 'arabic' },
]

mkdirSync('public/fonts', { recursive: true })
for (const { family, subset } of FONTS) {
  const id = family.toLowerCase()
  const source = `node_modules/@fontsource-variable/${id}`
  copyFileSync(`${source}/files/${id}-${subset}-wght-normal.woff2`, `public/fonts/${family}-${subset}.woff2`)
  copyFileSync(`${source}/LICENSE`, `public/fonts/${family}-LICENSE.txt`)
}
