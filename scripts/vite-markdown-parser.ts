import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const own = fileURLToPath(new URL('../app/content/markdown/parserParts.ts', import.meta.url))

/** Tables of named characters and of punctuation, which browsers have already, and the handling of addresses. */
const UNNEEDED = ['entities', 'uc.micro', 'linkify-it', 'mdurl', 'punycode.js']

/** The Markdown parser brings packages that are larger than itself and do nothing here. */
export function leanMarkdownParser(): Plugin {
  return {
    name: 'zorvan:lean-markdown-parser',
    apply: 'build',
    enforce: 'pre',
    resolveId: (id, importer) =>
      UNNEEDED.includes(id) && importer?.includes('/markdown-it/') ? own : undefined,
  }
}
