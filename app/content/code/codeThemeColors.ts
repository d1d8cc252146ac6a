import colors from './themeColors.json'

/** Background and text colour, available before the highlighter has loaded. */
export function codeThemeColors(id: string): { bg: string; fg: string } {
  const [bg, fg] = colors[id as keyof typeof colors].split(' ') as [string, string]
  return { bg, fg }
}
