// Builds the bundle that browser tests open, unless nothing has changed since the last time.
import { execFileSync } from 'node:child_process'
import { readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'

const [folder] = process.argv.slice(2)
const SOURCES = [
  'api',
  'app',
  'public',
  'scripts',
  'index.html',
  'diagram-frame.html',
  'emergency.html',
  'security-verification.html',
  'vite.config.ts',
  'package-lock.json',
]

const changedAt = (path) => statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0
// Folders count too: theirs changes when a file is removed.
const newest = (path) =>
  Math.max(
    changedAt(path),
    ...(statSync(path).isDirectory() ? readdirSync(path).map((name) => newest(join(path, name))) : []),
  )

if (changedAt(`${folder}/index.html`) < Math.max(...SOURCES.map(newest)))
  execFileSync('npx', ['vite', 'build', '--outDir', folder, '--logLevel', 'warn'], { stdio: 'inherit' })
