import { createHighlighterCore, type GrammarState, type ThemedToken } from 'shiki/core'
import { createJavaScriptRegexEngine } from 'shiki/engine/javascript'
import { bundledLanguages } from 'shiki/langs'
import { bundledThemes } from 'shiki/themes'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { FENCE_EXTENSIONS } from './fenceExtensions'
import { readableColor } from './readableColor'

export interface HighlightRequest {
  /** One code block on the page. */
  block: number
  language: string
  theme: string
  /** Line number of `text` within the block. Earlier lines are unchanged. */
  line: number
  text: string
}

export interface CodeRun {
  text: string
  style?: string
}

export interface HighlightAnswer {
  block: number
  line: number
  lines: CodeRun[][]
  isLast: boolean
}

/** Lines per message, so that rendering them doesn't block typing. */
const LINES_PER_ANSWER = 150
/** Minified code isn't highlighted, since tens of thousands of elements would block the page. */
const MOST_RUNS_IN_A_LINE = 2000
/** High, since the first line of a language is slow and an aborted line breaks the colours below it. */
const TIME_LIMIT_MS = 10_000
const ITALIC = 1
const BOLD = 2
const UNDERLINE = 4

/** Languages and file extensions that the highlighter knows under another name. */
const GRAMMARS = new Map(
  Object.entries({
    apache: 'apacheconf htaccess',
    clojure: 'cljs',
    cpp: 'h cc cxx hpp cuda',
    crystal: 'cr',
    diff: 'patch',
    dotenv: 'env',
    elixir: 'ex exs',
    groovy: 'gradle',
    handlebars: 'mustache',
    html: 'xhtml ejs',
    jsonl: 'ndjson',
    'objective-c': 'objectivec',
    'objective-cpp': 'objective-c++',
    ocaml: 'ml reason',
    pascal: 'delphi',
    perl: 'pl',
    shellsession: 'terminal shell-session sh-session bash-session',
    solidity: 'sol',
    'system-verilog': 'systemverilog',
    wasm: 'wat',
    xml: 'svg plist',
  }).flatMap(([grammar, names]) => names.split(' ').map((name): [string, string] => [name, grammar])),
)

const highlighter = createHighlighterCore({ engine: createJavaScriptRegexEngine({ forgiving: true }) })
/** Each block's grammar state at the line where the next request begins. */
const states = new Map<number, { key: string; line: number; state?: GrammarState }>()

addEventListener('message', ({ data }: MessageEvent<HighlightRequest | { forget: number }>) => {
  if ('forget' in data) states.delete(data.forget)
  else void highlight(data)
})
postMessage('ready')

async function highlight({ block, language, theme, line, text }: HighlightRequest) {
  const lang = await loadLanguage(language)
  await load(bundledThemes, theme, (module) => highlighter.then((core) => core.loadTheme(module)))
  const core = await highlighter
  const key = `${lang} ${theme}`
  const options = { lang, theme, tokenizeTimeLimit: TIME_LIMIT_MS }
  const { bg } = core.getTheme(theme)
  const drawn = new Map<string, string>()
  function colorOf(color: string) {
    const known = drawn.get(color) ?? readableColor(color, bg)
    drawn.set(color, known)
    return known
  }
  const known = states.get(block)
  let state = known?.key === key && known.line === line ? known.state : undefined

  const lines = text.split('\n')
  for (let from = 0; from < lines.length; from += LINES_PER_ANSWER) {
    const isLast = from + LINES_PER_ANSWER >= lines.length
    const part = lines.slice(from, from + LINES_PER_ANSWER)
    // The last line may still grow, so the next request begins with it again.
    const settled = isLast ? part.slice(0, -1) : part
    const runs: CodeRun[][] = []
    if (settled.length) {
      const tokens = core.codeToTokensBase(settled.join('\n'), { ...options, grammarState: state })
      state = core.getLastGrammarState(tokens) ?? state
      runs.push(...tokens.map((line) => toRuns(line, colorOf)))
    }
    if (isLast) {
      states.set(block, { key, line: line + lines.length - 1, state })
      runs.push(
        ...core
          .codeToTokensBase(part.at(-1)!, { ...options, grammarState: state })
          .map((line) => toRuns(line, colorOf)),
      )
    }
    postMessage({ block, line: line + from, lines: runs, isLast } satisfies HighlightAnswer)
  }
}

/** The highlighter's name for the language, or plain text when it knows none. `golang` and `mysql` it knows by their extensions. */
async function loadLanguage(language: string): Promise<string> {
  for (const name of [language, GRAMMARS.get(language), FENCE_EXTENSIONS.get(language)]) {
    if (!name) continue
    const isKnown = await load(bundledLanguages, name, (module) =>
      highlighter.then((core) => core.loadLanguage(module)),
    )
    if (isKnown) return name
  }
  return 'text'
}

async function load<Module>(
  bundle: Record<string, () => Promise<Module>>,
  name: string,
  register: (module: Module) => Promise<void>,
): Promise<boolean> {
  if (!Object.hasOwn(bundle, name)) return false
  await register(await loadWithRetry(bundle[name]!))
  return true
}

function toRuns(tokens: ThemedToken[], colorOf: (color: string) => string): CodeRun[] {
  const runs = tokens.slice(0, MOST_RUNS_IN_A_LINE).map(({ content, color, fontStyle = 0 }): CodeRun => {
    const styles = [
      color && `color:${colorOf(color)}`,
      fontStyle > 0 && fontStyle & ITALIC && 'font-style:italic',
      fontStyle > 0 && fontStyle & BOLD && 'font-weight:600',
      fontStyle > 0 && fontStyle & UNDERLINE && 'text-decoration:underline',
    ]
    return { text: content, style: styles.filter(Boolean).join(';') }
  })
  const rest = tokens.slice(MOST_RUNS_IN_A_LINE).map(({ content }) => content)
  return rest.length ? [...runs, { text: rest.join('') }] : runs
}
