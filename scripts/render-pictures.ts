// Draws every picture of the brand that has to be a PNG: `npx tsx scripts/render-pictures.ts`
import { mkdirSync, readFileSync } from 'node:fs'
import { chromium } from '@playwright/test'
import { SPLASH_SIZES, splashFile } from '../app/foundation/runtime/headDefaults.ts'
import { WORD_MARK } from '../app/ui/logo/wordMark.ts'
import { browserPath } from './browserPath.js'

const NIGHT = '#121212'
const mark = readFileSync('public/brand/mark.svg', 'utf8')
/** One colour, the eyes cut out. */
const plainMark = (color: string) =>
  mark
    .replaceAll(/(stroke|fill)="(#7D83FF|url\(#jelly\))"/g, `$1="${color}"`)
    .replaceAll('fill="#0B0E52"', `fill="${color === '#fff' ? '#000' : '#fff'}"`)
const wordMark = `<svg viewBox="0 44 585 150"><path fill="#fff" d="${WORD_MARK.path}"/></svg>`

interface Picture {
  file: string
  width: number
  height: number
  content: string
  background?: string
}

/** The mark in the middle; `share` is its part of the shorter side. */
const centred = (share: number, content = mark): string =>
  `<div style="width:${share * 100}vmin">${content}</div>`

const pictures: Picture[] = [
  { file: 'logo.png', width: 256, height: 256, content: centred(1) },
  { file: 'logo-transparent-white.png', width: 256, height: 256, content: centred(1, plainMark('#fff')) },
  { file: 'logo-transparent-black.png', width: 256, height: 256, content: centred(1, plainMark('#000')) },
  { file: 'logo-full-white.png', width: 640, height: 180, content: centred(3.4, wordMark) },
  { file: 'apple-touch-icon.png', width: 180, height: 180, content: centred(0.78), background: NIGHT },
  { file: 'brand/icon-192.png', width: 192, height: 192, content: centred(0.9) },
  { file: 'brand/icon-512.png', width: 512, height: 512, content: centred(0.9) },
  // Android cuts any shape out of the middle of this one.
  { file: 'brand/icon-maskable.png', width: 512, height: 512, content: centred(0.58), background: NIGHT },
  {
    file: 'og.png',
    width: 1491,
    height: 886,
    background: `linear-gradient(#232561, ${NIGHT} 80%)`,
    content: `<div style="display:flex;align-items:center;gap:56px"><div style="width:270px">${mark}</div><div style="width:640px">${wordMark}</div></div>`,
  },
  ...SPLASH_SIZES.flatMap(([width, height, ratio, stem]) =>
    (['portrait', 'landscape'] as const).map((orientation) => {
      const sides = [width * ratio, height * ratio]
      const [across, down] = orientation === 'portrait' ? sides : sides.reverse()
      return {
        file: splashFile(stem, orientation),
        width: across!,
        height: down!,
        content: centred(0.24, mark),
        background: NIGHT,
      }
    }),
  ),
]

mkdirSync('public/splash_screens', { recursive: true })
const browser = await chromium.launch({ executablePath: browserPath() })
const page = await browser.newPage()
for (const { file, width, height, content, background = 'transparent' } of pictures) {
  await page.setViewportSize({ width, height })
  await page.setContent(
    `<style>body{margin:0;height:100vh;display:grid;place-items:center;background:${background}}svg{display:block;width:100%}</style>${content}`,
  )
  await page.screenshot({ path: `public/${file}`, omitBackground: true })
}
await browser.close()
