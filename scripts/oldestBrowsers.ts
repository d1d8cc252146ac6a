import { createRequire } from 'node:module'
import type {
  CompatData,
  CompatStatement,
  Identifier,
  SimpleSupportStatement,
} from '@mdn/browser-compat-data/types'

/** The oldest supported browsers. Chrome 119 is the last one for Android 7. */
export const OLDEST_BROWSERS = { chrome: 119, safari: 16.4, firefox: 128 }

type Browser = keyof typeof OLDEST_BROWSERS
const browsers = Object.keys(OLDEST_BROWSERS) as Browser[]

export const buildTargets = browsers.map((browser) => `${browser}${OLDEST_BROWSERS[browser]}`)

/** APIs that all current browsers have, but not all of the oldest supported ones, such as `URL.canParse`. */
export function missingFunctions(): string[] {
  const data: CompatData = createRequire(import.meta.url)('@mdn/browser-compat-data')
  const missingIn = (interfaces: Identifier, pathsOf: (owner: string, member: string) => string[]) =>
    Object.entries<Identifier>(interfaces).flatMap(([owner, { __compat, ...members }]) =>
      isMissing(__compat)
        ? owner
        : Object.entries(members)
            .filter(([, member]) => isMissing(member.__compat))
            .flatMap(([member]) => pathsOf(owner, member)),
    )
  return [
    ...missingIn(data.api, (owner, member) =>
      member.endsWith('_static')
        ? [`${owner}.${member.replace('_static', '')}`]
        : [`${owner}.prototype.${member}`],
    ),
    // Here the data doesn't tell which are static.
    ...missingIn(data.javascript.builtins!, (owner, member) => [
      `${owner}.${member}`,
      `${owner}.prototype.${member}`,
    ]),
  ]
}

function isMissing(feature: CompatStatement | undefined) {
  if (!feature) return false
  const versions = browsers.map((browser) =>
    Math.min(...[feature.support[browser] ?? []].flat().map(firstVersion)),
  )
  return (
    versions.every(Number.isFinite) &&
    versions.some((version, index) => version > OLDEST_BROWSERS[browsers[index]!])
  )
}

function firstVersion({ version_added, flags, prefix, alternative_name }: SimpleSupportStatement) {
  const isPlain = version_added && !flags && !prefix && !alternative_name
  return (isPlain && Number.parseFloat(version_added.replace('≤', ''))) || Number.POSITIVE_INFINITY
}
