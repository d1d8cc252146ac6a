import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const own = fileURLToPath(new URL('../app/content/markdown/decodeEntity.ts', import.meta.url))

/** The Markdown parser brings a table of all 2,000 named characters (13 KB), which every browser has already. */
export function browserEntities(): Plugin {
  return {
    name: 'zorvan:browser-entities',
    apply: 'build',
    enforce: 'pre',
    resolveId: (id, importer) => (id === 'entities' && importer?.includes('/markdown-it/') ? own : undefined),
  }
}
