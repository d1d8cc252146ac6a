import { expect, test } from 'vitest'
import { RELEASE_NOTES } from './catalogue'
import {
  computeReleaseStandings,
  filterReleasesForPlatform,
  groupChangesByType,
  localizeReleaseNotes,
  type ReleaseChange,
  type ReleaseNote,
  type ReleaseNoteOverlay,
} from './releaseNotes'

const newest = RELEASE_NOTES[0]!
const change = (type: ReleaseChange['type'], text = ''): ReleaseChange => ({ type, text })
const release = (fields: Partial<ReleaseNote>): ReleaseNote => ({ ...newest, ...fields })

test.each([
  ['web', '3.2.1', 'latest none none none none none'],
  ['desktop', '3.2.3', 'update installed shipped shipped shipped none'],
  ['desktop', '3.2.1', 'update update update installed shipped none'],
  ['android', '1.0.14', 'installed none none none none none'],
  ['android', '1.0.13', 'update none none none none none'],
  ['android', '1.0.15', 'shipped none none none none none'],
  ['android', undefined, 'shipped none none none none none'],
] as const)('on %s with %s installed: %s', (platform, installed, kinds) => {
  const standings = computeReleaseStandings(RELEASE_NOTES.slice(0, 6), platform, installed)
  expect(standings.map(({ kind }) => kind).join(' ')).toBe(kinds)
})

test('a release without a build is pending only above the installed one', () => {
  const releases = [
    release({ app: undefined }),
    release({ app: { ios: '1.2' } }),
    release({ app: undefined }),
  ]
  const kinds = (installed: string) =>
    computeReleaseStandings(releases, 'ios', installed).map(({ kind }) => kind)
  expect(kinds('1.2')).toEqual(['pending', 'installed', 'none'])
  expect(kinds('1.2.0')).toEqual(['none', 'installed', 'none'])
})

test.each([
  ['web', 38],
  ['android', 39],
  ['desktop', 38],
] as const)('the newest release on %s has %i changes', (platform, count) => {
  expect(filterReleasesForPlatform(RELEASE_NOTES, platform)[0]?.changes).toHaveLength(count)
})

test('a release that is all about other platforms goes; one without changes stays', () => {
  const empty = release({ changes: [] })
  const foreign = release({ changes: [{ ...change('fix'), platforms: ['ios'] }] })
  expect(filterReleasesForPlatform([foreign, empty], 'web')).toEqual([empty])
})

test('missing and empty translations fall back to English one by one', () => {
  const english = release({ changes: [change('fix', 'one'), change('fix', 'two'), change('fix', 'three')] })
  const [spanish] = localizeReleaseNotes([english], { '4.0.0': { title: '', changes: ['', 'dos'] } })
  expect([spanish?.title, spanish?.changes.map(({ text }) => text)]).toEqual([
    newest.title,
    ['one', 'dos', 'three'],
  ])
})

test('every overlay has one text for each change, since they are matched by position', () => {
  const overlays = import.meta.glob<ReleaseNoteOverlay>('./overlays/*.json', {
    eager: true,
    import: 'default',
  })
  for (const overlay of Object.values(overlays)) {
    const counts = RELEASE_NOTES.map(({ version }) => overlay[version]?.changes?.length)
    expect(counts).toEqual(RELEASE_NOTES.map(({ changes }) => changes.length))
  }
})

test('a type that comes back starts a new group', () => {
  const groups = groupChangesByType([change('feature'), change('feature'), change('fix'), change('feature')])
  expect(groups.map(({ type, changes }) => `${type} ${changes.length}`)).toEqual([
    'feature 2',
    'fix 1',
    'feature 1',
  ])
})
