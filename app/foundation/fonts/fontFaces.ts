const FACES: Record<string, () => Promise<unknown>> = {
  Rubik: () => import('@fontsource-variable/rubik/wght.css'),
  'Fira Code': () => import('@fontsource-variable/fira-code/wght.css'),
  Roboto: () => import('@fontsource-variable/roboto/wght.css'),
  'Shantell Sans': () => import('@fontsource-variable/shantell-sans/wght.css'),
}

/** Makes a face known that isn't part of the first page; the browser fetches it when a text asks for it. */
export const loadFontFace = (font: string) => void FACES[font]?.().catch(() => {})
