import { readdirSync } from 'node:fs'
import { readFile } from 'node:fs/promises'
import { dirname, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const root = resolve(dirname(fileURLToPath(import.meta.url)), '..')
const prefix = 'virtual:texts/'

/** `virtual:texts/fa` holds every room's `texts/fa.json` in one module, so that one request loads a language. */
export function roomTexts(): Plugin {
  return {
    name: 'zorvan:room-texts',
    resolveId: (id) => (id.startsWith(prefix) ? `\0${id}` : undefined),
    async load(id) {
      if (!id.startsWith(`\0${prefix}`)) return
      const locale = id.slice(prefix.length + 1)
      const files = textFiles(locale)
      for (const file of files) this.addWatchFile(file)
      const texts = await Promise.all(files.map(async (file) => JSON.parse(await readFile(file, 'utf8'))))
      return `export default ${JSON.stringify(Object.assign({}, ...texts))}`
    },
    handleHotUpdate({ file, server }) {
      if (/\/texts\/\w+\.json$/.test(file)) server.ws.send({ type: 'full-reload' })
    },
  }
}

export function textFiles(locale: string): string[] {
  return readdirSync(resolve(root, 'app'), { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith(`texts/${locale}.json`))
    .sort()
    .map((file) => resolve(root, 'app', file))
}
