// Checks who imports whom: a room imports only from rooms above it, only files at their root, and never in a circle.
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join, normalize } from 'node:path'

/** From the ground up. Rooms in one line may not import each other either, unless they stand in order. */
const ROOMS = [
  'shell/foundation',
  'ui',
  'session',
  'server-state',
  'visuals',
  'models',
  'content',
  'composer',
  'conversation',
  'brain',
  'laboratory',
  'workspace-settings',
  'onboarding',
  'shell/frame',
  'site',
  'playground',
]

const files = readdirSync('app', { recursive: true, encoding: 'utf8' })
  .map((file) => join('app', file))
  .filter((file) => /\.(ts|vue)$/.test(file) && !file.endsWith('.d.ts'))
const known = new Set(files)
const faults = []

const roomOf = (file) => ROOMS.find((room) => file.startsWith(`app/${room}/`))
const importsOf = (file) =>
  [
    ...readFileSync(file, 'utf8').matchAll(
      /(?:^|\n)\s*(import|export)(\s+type)?\s[^'"`;]*?from\s+['"]([^'"]+)['"]|import\(\s*['"]([^'"]+)['"]\s*\)|\n\s*import\s+['"]([^'"]+)['"]/g,
    ),
  ]
    .map((match) => ({ path: match[3] ?? match[4] ?? match[5], eager: !match[2] && !match[4] }))
    .filter(({ path }) => path.startsWith('.'))
    .map(({ path, eager }) => ({ target: resolveFile(normalize(join(dirname(file), path))), eager }))
    .filter(({ target }) => target)

function resolveFile(path) {
  return [path, `${path}.ts`, `${path}.vue`].find((candidate) => known.has(candidate))
}

const graph = new Map()
for (const file of files) {
  const imports = importsOf(file)
  graph.set(
    file,
    imports.filter(({ eager }) => eager).map(({ target }) => target),
  )
  const from = roomOf(file)
  if (!from || file.endsWith('.test.ts')) continue
  for (const { target } of imports) {
    const to = roomOf(target)
    if (!to || to === from) continue
    if (ROOMS.indexOf(to) > ROOMS.indexOf(from)) faults.push(`${file} imports upwards: ${target}`)
    else if (target.slice(`app/${to}/`.length).includes('/'))
      faults.push(`${file} reaches into a private folder: ${target}`)
  }
}

const state = new Map()
function visit(file, path) {
  if (state.get(file) === 'done') return
  if (state.get(file) === 'open') {
    faults.push(`circle: ${[...path.slice(path.indexOf(file)), file].join(' -> ')}`)
    return
  }
  state.set(file, 'open')
  for (const next of graph.get(file) ?? []) visit(next, [...path, file])
  state.set(file, 'done')
}
for (const file of files) visit(file, [])

for (const fault of faults) console.error(fault)
process.exit(faults.length ? 1 : 0)
