import { cpSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'

const TEXT_FILE = /\.(js|css|html)$/

/** Serves the build as release 1, 2 or 3: each has other names for its hashed files, and the former ones are gone. */
export function publishRelease(number: number, { build, site }: { build: string; site: string }) {
  const hashes = new Set(readdirSync(`${build}/assets`).map((file) => file.match(/([\w-]{8})\.\w+$/)?.[1]))
  const rename = (text: string) =>
    text.replace(/[\w-]{8}(?=\.\w)/g, (word) => (hashes.has(word) ? number + word.slice(1) : word))

  rmSync(site, { recursive: true, force: true })
  cpSync(build, site, { recursive: true })
  for (const file of readdirSync(site, { recursive: true, encoding: 'utf8' })) {
    const path = `${site}/${file}`
    if (TEXT_FILE.test(file)) {
      const text = rename(readFileSync(path, 'utf8'))
      writeFileSync(path, text.replace('url:"index.html",revision:"', `$&${number}`))
    }
    if (file.startsWith('assets/')) renameSync(path, `${site}/${rename(file)}`)
  }
}
