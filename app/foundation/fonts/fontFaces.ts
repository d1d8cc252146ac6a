const FACES: Record<string, () => Promise<unknown>> = {
  Rubik: () => import('@fontsource-variable/rubik/wght.css'),
  'Fira Code': () => import('@fontsource-variable/fira-code/wght.css'),
  Roboto: () => import('@fontsource-variable/roboto/wght.css'),
  'Shantell Sans': () => import('@fontsource-variable/shantell-sans/wght.css'),
}

/** Adds the `@font-face` of a font that isn't in the first page's styles. The browser fetches it on use. */
export const loadFontFace = (font: string) => void FACES[font]?.().catch(() => {})
