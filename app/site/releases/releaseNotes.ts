import { compareVersions } from '@/foundation/platform/compareVersions'

export type ReleasePlatform = 'web' | 'android' | 'ios' | 'desktop'

export interface ReleaseChange {
  type: 'feature' | 'improvement' | 'fix' | 'security'
  text: string
  /** Absent: every platform. */
  platforms?: ReleasePlatform[]
}

export interface ReleaseNote {
  version: string
  /** Such as `9 Jun 2026`. */
  date: string
  /** An editorial label, not derived from the version. */
  type: 'major' | 'minor' | 'patch'
  /** The versions of the installed apps that carry this release. */
  app?: Partial<Record<Exclude<ReleasePlatform, 'web'>, string>>
  title: string
  description: string
  changes: ReleaseChange[]
}

/** One language's texts by version; changes are matched by position. */
export type ReleaseNoteOverlay = Record<string, { title?: string; description?: string; changes?: string[] }>

export type ReleaseStanding =
  { kind: 'latest' | 'pending' | 'none' } | { kind: 'installed' | 'update' | 'shipped'; appVersion: string }

export interface ReleaseChangeGroup {
  type: ReleaseChange['type']
  changes: ReleaseChange[]
}

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

export function localizeReleaseNotes(releases: ReleaseNote[], overlay?: ReleaseNoteOverlay): ReleaseNote[] {
  return releases.map((release) => {
    const texts = overlay?.[release.version]
    if (!texts) return release
    return {
      ...release,
      title: texts.title || release.title,
      description: texts.description || release.description,
      changes: release.changes.map((change, index) => ({
        ...change,
        text: texts.changes?.[index] || change.text,
      })),
    }
  })
}

export function filterReleasesForPlatform(releases: ReleaseNote[], platform: ReleasePlatform): ReleaseNote[] {
  return releases.flatMap((release) => {
    const changes = release.changes.filter(({ platforms }) => platforms?.includes(platform) ?? true)
    if (changes.length === release.changes.length) return release
    return changes.length ? { ...release, changes } : []
  })
}

export function computeReleaseStandings(
  releases: ReleaseNote[],
  platform: ReleasePlatform,
  installedVersion?: string,
): ReleaseStanding[] {
  if (platform === 'web') return releases.map((_, index) => ({ kind: index === 0 ? 'latest' : 'none' }))
  const installedAt = installedVersion
    ? releases.findIndex(({ app }) => app?.[platform] === installedVersion)
    : -1
  return releases.map(({ app }, index) => {
    const appVersion = app?.[platform]
    if (!appVersion) return { kind: index < installedAt ? 'pending' : 'none' }
    const order = installedVersion ? compareVersions(appVersion, installedVersion) : -1
    if (order === 0) return { kind: 'installed', appVersion }
    return { kind: order > 0 ? 'update' : 'shipped', appVersion }
  })
}

/** Runs of consecutive changes of one type. */
export function groupChangesByType(changes: ReleaseChange[]): ReleaseChangeGroup[] {
  const groups: ReleaseChangeGroup[] = []
  for (const change of changes) {
    const last = groups.at(-1)
    if (last?.type === change.type) last.changes.push(change)
    else groups.push({ type: change.type, changes: [change] })
  }
  return groups
}

/** `9 Jun 2026` as `2026-06-09`. */
export function isoReleaseDate(date: string): string {
  const [day, month = '', year] = date.split(' ')
  return new Date(Date.UTC(Number(year), MONTHS.indexOf(month), Number(day))).toISOString().slice(0, 10)
}

/** The same calendar day in every time zone. */
export function formatReleaseDate(date: string, localeTag: string): string {
  const format = { day: 'numeric', month: 'long', year: 'numeric', timeZone: 'UTC' } as const
  return new Date(isoReleaseDate(date)).toLocaleDateString(localeTag, format)
}
