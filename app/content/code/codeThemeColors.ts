import colors from './themeColors.json'

/** What a code block needs of a theme at once. The colours of its words come with the highlighter. */
export function codeThemeColors(id: string): { bg: string; fg: string } {
  const [bg, fg] = colors[id as keyof typeof colors].split(' ') as [string, string]
  return { bg, fg }
}
