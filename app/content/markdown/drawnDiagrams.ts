const REMEMBERED = 60
const drawn = new Map<string, string>()

/** An earlier drawing, so that a diagram that comes back into view keeps its height. */
export function rememberedDiagram(text: string, isDark: boolean): string | undefined {
  return drawn.get(`${isDark}${text}`)
}

export function rememberDiagram(text: string, isDark: boolean, svg: string) {
  if (drawn.size >= REMEMBERED) drawn.delete(drawn.keys().next().value!)
  drawn.set(`${isDark}${text}`, svg)
}
