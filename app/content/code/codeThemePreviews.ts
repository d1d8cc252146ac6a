import { codeThemeColors } from './codeThemeColors'
import { readableColor } from './readableColor'
import previews from './themePreviews.json'

export interface CodeThemePreview {
  label: string
  bg: string
  fg: string
  comment: string
  keyword: string
  string: string
  func: string
  number: string
  type: string
  variable: string
}

type CodeTokenKind = 'plain' | Exclude<keyof CodeThemePreview, 'label' | 'bg' | 'fg'>

/** Colours of every offered theme; `scripts/code-theme-previews.ts` reads them from the highlighter. */
export const CODE_THEME_PREVIEWS: Record<string, CodeThemePreview> = Object.fromEntries(
  Object.entries(previews).map(([id, colors]) => {
    const { bg, fg } = codeThemeColors(id)
    const readable = colors.split(' ').map((color) => readableColor(color, bg))
    const [comment, keyword, string, func, number, type, variable] = readable as [
      string,
      string,
      string,
      string,
      string,
      string,
      string,
    ]
    return [id, { label: labelOf(id), bg, fg, comment, keyword, string, func, number, type, variable }]
  }),
)

type SampleRun = [text: string, kind: CodeTokenKind]

export const CODE_THEME_SAMPLE: SampleRun[][] = [
  [['// greet everyone in the room', 'comment']],
  [
    ['import ', 'keyword'],
    ['{ ', 'plain'],
    ['greet', 'func'],
    [' } ', 'plain'],
    ['from ', 'keyword'],
    ["'./greeter'", 'string'],
  ],
  [
    ['const ', 'keyword'],
    ['names', 'variable'],
    [': ', 'plain'],
    ['string', 'type'],
    ['[] = [', 'plain'],
    ["'Sara'", 'string'],
    [', ', 'plain'],
    ["'Navid'", 'string'],
    [']', 'plain'],
  ],
  [
    ['const ', 'keyword'],
    ['limit', 'variable'],
    [' = ', 'plain'],
    ['3', 'number'],
  ],
  [
    ['export function ', 'keyword'],
    ['welcome', 'func'],
    ['(', 'plain'],
    ['user', 'variable'],
    [': ', 'plain'],
    ['User', 'type'],
    [') {', 'plain'],
  ],
  [
    ['  ', 'plain'],
    ['if ', 'keyword'],
    ['(', 'plain'],
    ['names', 'variable'],
    ['.length > ', 'plain'],
    ['limit', 'variable'],
    [') ', 'plain'],
    ['return ', 'keyword'],
    ['null', 'number'],
  ],
  [
    ['  ', 'plain'],
    ['return ', 'keyword'],
    // biome-ignore lint/suspicious/noTemplateCurlyInString: it is the sample's own text
    ['`Hi, ${user.name}`', 'string'],
    [' // one each', 'comment'],
  ],
  [['}', 'plain']],
  [
    ['names', 'variable'],
    ['.', 'plain'],
    ['forEach', 'func'],
    ['(', 'plain'],
    ['greet', 'func'],
    [')', 'plain'],
  ],
]

export function sampleTokenColor(preview: CodeThemePreview, kind: CodeTokenKind): string {
  return kind === 'plain' ? preview.fg : preview[kind]
}

function labelOf(id: string): string {
  if (id === 'synthwave-84') return "Synthwave '84"
  const words = id.split('-').map((word) => word[0]!.toUpperCase() + word.slice(1))
  return words
    .join(' ')
    .replace(/^Github/, 'GitHub')
    .replace(/^Rose Pine/, 'Rosé Pine')
}
