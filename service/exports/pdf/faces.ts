import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'
import { type Font, openSync } from 'fontkit'

const FILES = {
  regular: ['vazirmatn', 'fonts/ttf/Vazirmatn-Regular.ttf'],
  bold: ['vazirmatn', 'fonts/ttf/Vazirmatn-Bold.ttf'],
  world: ['@expo-google-fonts/m-plus-1p', '400Regular/MPLUS1p_400Regular.ttf'],
  worldBold: ['@expo-google-fonts/m-plus-1p', '700Bold/MPLUS1p_700Bold.ttf'],
  code: ['@expo-google-fonts/cousine', '400Regular/Cousine_400Regular.ttf'],
  emoji: ['@expo-google-fonts/noto-emoji', '400Regular/NotoEmoji_400Regular.ttf'],
  // Coarse, but it has a letter for every script.
  anything: ['@fontsource/unifontex', 'files/unifontex-latin-400-normal.woff'],
} as const

export type Face = keyof typeof FILES
export const FACES = Object.keys(FILES) as Face[]

const { resolve } = createRequire(import.meta.url)
const fonts = new Map<Face, Font>()

export function fileOf(face: Face) {
  const [name, file] = FILES[face]
  return join(dirname(resolve(`${name}/package.json`)), file)
}

let unpacked: Promise<(readonly [Face, Buffer])[]> | undefined

/** The fonts' files for the writer, unpacked: out of a compressed one each letter takes a tenth of a second. */
export const readFaces = () => (unpacked ??= unpackFaces())

async function unpackFaces() {
  const { convert } = await import('fontverter')
  return Promise.all(
    FACES.map(async (face) => [face, await convert(readFileSync(fileOf(face)), 'sfnt')] as const),
  )
}

/** The first of the faces that has the character, or the first one of all. */
export const faceFor = (character: string, faces: readonly Face[]) =>
  faces.find((face) => covers(face, character)) ?? faces[0]!

/** In which order to look for characters. A text that `regular` covers only in part would mix two faces in a word. */
export function facesFor(text: string) {
  const letters = new Set(text.match(/[\p{sc=Latin}\p{sc=Han}\p{sc=Hiragana}\p{sc=Katakana}]/gu))
  const isCovered = [...letters].every((letter) => covers('regular', letter))
  const order = <T>(own: T, world: T) => (isCovered ? [own, world] : [world, own])
  return {
    regular: [...order<Face>('regular', 'world'), 'emoji', 'anything'],
    bold: [...order<Face>('bold', 'worldBold'), 'emoji', 'anything'],
    code: ['code', 'regular', 'world', 'emoji', 'anything'],
  } satisfies Record<string, Face[]>
}

function covers(face: Face, character: string) {
  let font = fonts.get(face)
  if (!font) {
    font = openSync(fileOf(face)) as Font
    fonts.set(face, font)
  }
  return font.hasGlyphForCodePoint(character.codePointAt(0)!)
}
