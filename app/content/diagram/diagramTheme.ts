type DiagramVariables = Record<string, string | boolean>

const PALETTE: [name: string, dark: string | boolean, light: string | boolean][] = [
  ['darkMode', true, false],
  ['background', '#121212', '#ffffff'],
  ['fontSize', '14px', '14px'],
  ['primaryColor', '#161724', '#f0f1ff'],
  ['primaryBorderColor', '#5c66ff', '#3c44ff'],
  ['primaryTextColor', '#ededf0', '#171717'],
  ['mainBkg', '#161724', '#f0f1ff'],
  ['nodeBorder', '#5c66ff', '#3c44ff'],
  ['textColor', '#d9d9de', '#3f3f46'],
  ['titleColor', '#fafafa', '#0a0a0a'],
  ['lineColor', '#666579', '#8b8794'],
  ['arrowheadColor', '#868598', '#6f6b78'],
  ['defaultLinkColor', '#666579', '#8b8794'],
  ['edgeLabelBackground', '#121212', '#ffffff'],
  ['labelBackgroundColor', '#121212', '#ffffff'],
  ['secondaryColor', '#241a14', '#fdf0ea'],
  ['secondaryBorderColor', '#8a5136', '#df7f5c'],
  ['secondaryTextColor', '#f0dccf', '#7b3218'],
  ['tertiaryColor', '#17171b', '#f6f6f7'],
  ['tertiaryBorderColor', '#2b2b33', '#e5e5e5'],
  ['tertiaryTextColor', '#d9d9de', '#3f3f46'],
  ['clusterBkg', '#0d0d0d', '#f6f6f7'],
  ['clusterBorder', '#2b2b33', '#e5e5e5'],
  ['altBackground', '#0d0d0d', '#f6f6f7'],
  ['compositeBackground', '#0d0d0d', '#f6f6f7'],
  ['compositeTitleBackground', '#161724', '#f0f1ff'],
  ['compositeBorder', '#2b2b33', '#dcddf0'],
  ['noteBkgColor', '#241a14', '#fdf0ea'],
  ['noteBorderColor', '#7a4b2e', '#e8b49b'],
  ['noteTextColor', '#f0dccf', '#7b3218'],
  ['actorBkg', '#161724', '#f0f1ff'],
  ['actorBorder', '#5c66ff', '#3c44ff'],
  ['actorTextColor', '#ededf0', '#171717'],
  ['actorLineColor', '#3a3a44', '#d4d4d8'],
  ['signalColor', '#b4b3c4', '#52525b'],
  ['signalTextColor', '#d9d9de', '#3f3f46'],
  ['labelBoxBkgColor', '#161724', '#f0f1ff'],
  ['labelBoxBorderColor', '#5c66ff', '#3c44ff'],
  ['labelTextColor', '#ededf0', '#171717'],
  ['loopTextColor', '#d9d9de', '#3f3f46'],
  ['activationBkgColor', '#222140', '#dcddff'],
  ['activationBorderColor', '#5c66ff', '#3c44ff'],
  ['sequenceNumberColor', '#121212', '#ffffff'],
  ['classText', '#d9d9de', '#3f3f46'],
  ['attributeBackgroundColorOdd', '#191a28', '#ffffff'],
  ['attributeBackgroundColorEven', '#13131f', '#f6f6f7'],
  ['rowOdd', '#191a28', '#ffffff'],
  ['rowEven', '#13131f', '#f6f6f7'],
  ['sectionBkgColor', '#181820', '#f0f1ff'],
  ['sectionBkgColor2', '#0f0f13', '#f9faff'],
  ['altSectionBkgColor', '#121212', '#ffffff'],
  ['excludeBkgColor', '#0d0d0d', '#f1f1f2'],
  ['gridColor', '#2b2b33', '#e5e5e5'],
  ['taskBkgColor', '#161724', '#f0f1ff'],
  ['taskBorderColor', '#5c66ff', '#3c44ff'],
  ['taskTextColor', '#ededf0', '#171717'],
  ['taskTextOutsideColor', '#d9d9de', '#3f3f46'],
  ['taskTextDarkColor', '#ededf0', '#171717'],
  ['taskTextLightColor', '#ededf0', '#ffffff'],
  ['activeTaskBkgColor', '#222140', '#d2d4ff'],
  ['activeTaskBorderColor', '#848aff', '#3c44ff'],
  ['doneTaskBkgColor', '#232328', '#ececee'],
  ['doneTaskBorderColor', '#4a4a55', '#b4b4bb'],
  ['critBkgColor', '#3a1620', '#ffe4e6'],
  ['critBorderColor', '#e05a72', '#e11d48'],
  ['todayLineColor', '#df7f5c', '#df7f5c'],
  ['errorBkgColor', '#3a1620', '#ffe4e6'],
  ['errorTextColor', '#f2b8c0', '#9f1239'],
  ['pieStrokeColor', '#121212', '#ffffff'],
  ['pieOuterStrokeColor', '#121212', '#ffffff'],
  ['pieStrokeWidth', '1px', '1px'],
  ['pieOuterStrokeWidth', '1px', '1px'],
  ['pieOpacity', '0.85', '0.9'],
  ['pieTitleTextColor', '#fafafa', '#0a0a0a'],
  ['pieSectionTextColor', '#121212', '#ffffff'],
  ['pieLegendTextColor', '#d9d9de', '#3f3f46'],
  ['scaleLabelColor', '#121212', '#ffffff'],
  ['tagLabelColor', '#ededf0', '#171717'],
  ['tagLabelBackground', '#161724', '#f0f1ff'],
  ['tagLabelBorder', '#5c66ff', '#3c44ff'],
  ['commitLabelColor', '#d9d9de', '#3f3f46'],
  ['commitLabelBackground', '#1a1a1f', '#f6f6f7'],
]

export const DIAGRAM_THEME_DARK: DiagramVariables = Object.fromEntries(
  PALETTE.map(([name, dark]) => [name, dark]),
)
export const DIAGRAM_THEME_LIGHT: DiagramVariables = Object.fromEntries(
  PALETTE.map(([name, , light]) => [name, light]),
)

const SERIES_DARK = [
  '#6b71ff',
  '#4ade80',
  '#60a5fa',
  '#fbbf24',
  '#f472b6',
  '#22d3ee',
  '#c084fc',
  '#fb923c',
  '#2dd4bf',
  '#fb7185',
  '#facc15',
  '#38bdf8',
]
const SERIES_LIGHT = [
  '#3c44ff',
  '#22c55e',
  '#3b82f6',
  '#f59e0b',
  '#ec4899',
  '#06b6d4',
  '#a855f7',
  '#f97316',
  '#14b8a6',
  '#f43f5e',
  '#eab308',
  '#0ea5e9',
]

export const DIAGRAM_FONT_STACK = '"Yekan Bakh", Rubik, Tahoma, sans-serif'

export function diagramSeriesVariables(colors: string[], labelColor: string): DiagramVariables {
  const variables: DiagramVariables = {}
  colors.forEach((color, index) => {
    variables[`cScale${index}`] = color
    variables[`pie${index + 1}`] = color
    if (index >= 8) return
    variables[`git${index}`] = color
    variables[`gitBranchLabel${index}`] = labelColor
  })
  return variables
}

const PALETTES: Record<string, DiagramVariables> = {
  dark: { ...DIAGRAM_THEME_DARK, ...diagramSeriesVariables(SERIES_DARK, '#121212') },
  default: { ...DIAGRAM_THEME_LIGHT, ...diagramSeriesVariables(SERIES_LIGHT, '#ffffff') },
}

/** Applies the app's colours and font to diagrams with a standard theme. */
export function rewriteDiagramInit(text: string): string {
  const directive = /^(\s*)%%\{init:\s*(\{[\s\S]*?\})\}%%[^\n]*\n?/.exec(text)
  if (!directive) return text
  const config = parseObject(directive[2]!)
  const palette = Object.hasOwn(PALETTES, String(config?.theme)) ? PALETTES[String(config?.theme)] : undefined
  if (!config || !palette) return text
  const own = typeof config.themeVariables === 'object' ? config.themeVariables : {}
  const themed = {
    ...config,
    theme: 'base',
    fontFamily: DIAGRAM_FONT_STACK,
    themeVariables: { ...palette, ...own },
  }
  return `${directive[1]}%%{init: ${JSON.stringify(themed)}}%%\n${text.slice(directive[0].length)}`
}

function parseObject(json: string): Record<string, unknown> | null {
  try {
    return JSON.parse(json)
  } catch {
    return null
  }
}
