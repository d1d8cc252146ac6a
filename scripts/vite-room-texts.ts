import { readdirSync, readFileSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'
import { LOCALES } from '../app/foundation/i18n/locales.ts'

const app = resolve(dirname(fileURLToPath(import.meta.url)), '../app')
const START_UP = 'virtual:texts/'
const LATE = 'virtual:late-texts/'

/** The texts of sign-in and of the first conversation. Every other `texts/` folder loads with its code. */
const START_UP_TOPICS = [
  'ui',
  'session',
  'ui/errors',
  'models',
  'models/specs',
  'content',
  'content/code',
  'composer',
  'conversation',
  'conversation/actions',
  'conversation/sending',
  'workspace',
  'shell',
]

/** A quoted word, or the start of a template up to its first `${`; `isText` if a text function or a label has it. */
const MENTION =
  /(?<isText>(?:\$t|translate|hasText)\(\s*|\blabel(?:Key)?:\s*)?['"`](?<word>[\w.-]+)(?<end>['"`]|\$\{)/g

/**
 * `virtual:texts/fa` holds the start-up texts in one module, so that one request loads a language;
 * `virtual:texts` has a loader for each.
 * A module that names a key of any other folder gets an import of `virtual:late-texts/<topic>`.
 */
export function roomTexts(): Plugin {
  let lateKeys: Map<string, string[]> | undefined
  return {
    name: 'zorvan:room-texts',
    enforce: 'post',
    resolveId: (id) => (/^virtual:(late-)?texts\b/.test(id) ? `\0${id}` : undefined),
    load(id) {
      if (id === '\0virtual:texts') return `export default ${loaders((code) => START_UP + code)}`
      if (id.startsWith(`\0${START_UP}`)) return startUpModule(id.slice(START_UP.length + 1))
      if (id.startsWith(`\0${LATE}`)) return lateModule(id.slice(LATE.length + 1))
    },
    transform: {
      filter: { id: /\.(ts|vue)$/ },
      handler(code, id) {
        if (!id.startsWith(app)) return
        lateKeys ??= readLateKeys()
        const imports = mentionedTopics(code, id, lateKeys).map((topic) => `\nimport '${LATE}${topic}'`)
        if (imports.length) return { code: code + imports.join(''), map: null }
      },
    },
    hotUpdate({ file }) {
      if (!/\/texts\/\w+\.json$/.test(file)) return
      lateKeys = undefined
      this.environment.moduleGraph.invalidateAll()
      this.environment.hot.send({ type: 'full-reload' })
      return []
    },
  }
}

export function textFiles(locale: string): string[] {
  return readdirSync(app, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith(`texts/${locale}.json`))
    .sort()
    .map((file) => resolve(app, file))
}

export const readTexts = (file: string): Record<string, string> => JSON.parse(readFileSync(file, 'utf8'))

const fileOf = (topic: string, locale: string) => `${app}/${topic}/texts/${locale}.json`

function startUpModule(locale: string) {
  const texts = START_UP_TOPICS.map((topic) => readTexts(fileOf(topic, locale)))
  return `export default ${JSON.stringify(Object.assign({}, ...texts))}`
}

function lateModule(topic: string) {
  const texts = loaders((code) => fileOf(topic, code))
  return `import { addLateTexts } from '${app}/foundation/loading/lateTexts.ts'\naddLateTexts(${texts})`
}

const loaders = (fileIn: (locale: string) => string) =>
  `{ ${LOCALES.map(({ code }) => `${code}: () => import('${fileIn(code)}')`)} }`

function readLateKeys() {
  const topics = textFiles('fa').map((file) => dirname(dirname(file)).slice(app.length + 1))
  return new Map(
    topics
      .filter((topic) => !START_UP_TOPICS.includes(topic))
      .map((topic) => [topic, Object.keys(readTexts(fileOf(topic, 'fa')))]),
  )
}

function mentionedTopics(code: string, id: string, lateKeys: Map<string, string[]>) {
  const topics = new Set<string>()
  for (const match of code.matchAll(MENTION)) {
    const { isText, word = '', end } = match.groups!
    const isPrefix = end === '${'
    // 'settings' or `row-${index}` may be anything: they count only as a text, or beside their texts.
    const looksLikeKey = (isPrefix ? /\w\./ : /\w[.-]\w/).test(word)
    for (const [topic, keys] of lateKeys) {
      if (!isText && !looksLikeKey && !id.startsWith(`${app}/${topic}/`)) continue
      if (isPrefix ? keys.some((key) => key.startsWith(word)) : keys.includes(word)) topics.add(topic)
    }
  }
  return [...topics]
}
