import { cpSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { scriptHashes } from './vite-content-policy.ts'

const TEXT_FILE = /\.(js|css|html)$/

/** Serves the build as release 1, 2 or 3: each has other names for its hashed files, and the former ones are gone. */
export function publishRelease(number: number, { build, site }: { build: string; site: string }) {
  const hashes = new Set(readdirSync(`${build}/assets`).map((file) => file.match(/([\w-]{8})\.\w+$/)?.[1]))
  const rename = (text: string) =>
    text.replace(/[\w-]{8}(?=\.\w)/g, (word) => (hashes.has(word) ? number + word.slice(1) : word))

  const next = `${site}.next`
  cpSync(build, next, { recursive: true })
  for (const file of readdirSync(next, { recursive: true, encoding: 'utf8' })) {
    const path = `${next}/${file}`
    if (TEXT_FILE.test(file)) {
      const former = readFileSync(path, 'utf8')
      let text = rename(former).replace('url:"index.html",revision:"', `$&${number}`)
      const hashes = scriptHashes(text)
      for (const [index, hash] of scriptHashes(former).entries()) text = text.replace(hash, hashes[index]!)
      writeFileSync(path, text)
    }
    if (file.startsWith('assets/')) renameSync(path, `${next}/${rename(file)}`)
  }
  // Replaced at once, so that browsers never see half a release.
  rmSync(site, { recursive: true, force: true })
  renameSync(next, site)
}
