// Checks who imports whom: a room imports only from rooms before it, `internal/` is private, and there are no cycles,
// neither between files nor between the folders of a room.
import { readdirSync, readFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

/** Lowest first. */
const ROOMS = [
  'foundation',
  'ui',
  'visuals',
  'session',
  'server-state',
  'models',
  'content',
  'brain',
  'composer',
  'conversation',
  'laboratory',
  'site',
  'onboarding',
  'workspace',
  'settings',
  'support',
  'shell',
  'playground',
]
const IMPORT =
  /^\s*(?:import|export)(?<type>\s+type)?\s(?:[^'"`;]*?from\s+)?['"](?<eager>[^'"]+)['"]|import(?:\.meta\.glob)?\(\s*['"`](?<lazy>[^'"`]+)['"`]/gm

const files = readdirSync('app', { recursive: true, encoding: 'utf8' })
  .map((file) => join('app', file))
  .filter((file) => /\.(ts|vue)$/.test(file) && !file.endsWith('.d.ts'))
const known = new Set(files)
const faults = []

/** Undefined for the entry files at the root of `app/`, which put the rooms together. */
const roomOf = (file) => file.match(/^app\/([^/]+)\//)?.[1]
const isTest = (file) => file.endsWith('.test.ts') || file.includes('/testing/')

/** The path from the repository's root; undefined for a package. */
function resolveImport(file, specifier) {
  const path = specifier.startsWith('.')
    ? join(dirname(file), specifier)
    : specifier.match(/^(@\/|@api\/|\/)/) && join(specifier.replace(/^@\//, 'app/').replace(/^[@/]/, ''))
  if (!path) return
  return [`${path}.ts`, `${path}/index.ts`].find((candidate) => known.has(candidate)) ?? path
}

function importsOf(file) {
  return [...readFileSync(file, 'utf8').matchAll(IMPORT)]
    .map(({ groups: { type, eager, lazy } }) => ({
      specifier: eager ?? lazy,
      target: resolveImport(file, eager ?? lazy),
      isEager: Boolean(eager) && !type,
    }))
    .filter(({ target }) => target)
}

function faultOf(file, { specifier, target }) {
  if (target.startsWith('api/')) return
  if (!target.startsWith('app/')) return 'imports from outside the app'
  if (isTest(target)) return 'imports test code'
  const from = roomOf(file)
  const to = roomOf(target)
  if (from && (from === to) !== specifier.startsWith('.')) {
    return 'mixes up paths: ./ and ../ are for the own room, @/ for others'
  }
  if (from && (!to || ROOMS.indexOf(to) > ROOMS.indexOf(from))) return 'imports upwards'
  const owner = target.match(/^(.*\/)internal\//)?.[1]
  if (owner && !file.startsWith(owner) && from !== 'playground') return 'reaches into a private folder'
}

for (const room of new Set(files.map(roomOf))) {
  if (room && !ROOMS.includes(room)) faults.push(`app/${room} is not in the list of rooms`)
}
for (const folder of new Set(files.map(dirname))) {
  if (/[^a-z0-9/-]/.test(folder)) faults.push(`${folder} is not in kebab case`)
}

const eagerImports = new Map()
for (const file of files) {
  const imports = importsOf(file)
  eagerImports.set(
    file,
    imports.filter(({ isEager }) => isEager).map(({ target }) => target),
  )
  if (isTest(file)) continue
  for (const each of imports) {
    const fault = faultOf(file, each)
    if (fault) faults.push(`${file} ${fault}: ${each.target}`)
  }
}

/** The folder below its room in which a file lies. Undefined at the room's root, which may put its folders together. */
const topicOf = (file) => file.match(/^app\/([^/]+\/[^/]+)\//)?.[1]

const topicImports = new Map()
for (const [file, targets] of eagerImports) {
  const topic = topicOf(file)
  if (!topic || isTest(file)) continue
  const others = targets.map(topicOf).filter((other) => other && other !== topic)
  topicImports.set(topic, new Set([...(topicImports.get(topic) ?? []), ...others]))
}

function findCycles(imports) {
  const visited = new Set()
  const follow = (from, path) => {
    if (path.includes(from)) faults.push(`cycle: ${[...path.slice(path.indexOf(from)), from].join(' -> ')}`)
    if (visited.has(from)) return
    visited.add(from)
    for (const next of imports.get(from) ?? []) follow(next, [...path, from])
  }
  for (const from of imports.keys()) follow(from, [])
}
findCycles(eagerImports)
findCycles(topicImports)

for (const fault of faults) console.error(fault)
process.exit(faults.length ? 1 : 0)
