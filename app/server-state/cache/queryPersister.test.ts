import { anything, type Check, listOf, record, text } from '@api/checks'
import { QueryClient, QueryObserver } from '@tanstack/vue-query'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { EntryDatabase } from './entryDatabase'
import { createPersistence } from './persistence'
import { readAgain } from './readAgain'
import { createSessionTeardown } from './sessionTeardown'

const MINUTE = 60_000
const DAY = 86_400_000
const key = ['workspace', 'ada', 'list']

/** A browser database in memory. */
function database() {
  const entries = new Map<string, string>()
  const store: EntryDatabase = {
    get: async (name) => entries.get(name),
    set: async (name, value) => void entries.set(name, value),
    delete: async (name) => void entries.delete(name),
    list: async (prefix) => [...entries].filter(([name]) => name.startsWith(prefix)),
  }
  return { entries, store }
}

function open(disk = database(), answer: unknown = 'fresh', schema: Check<unknown> = anything) {
  const client = new QueryClient()
  const persistence = createPersistence(disk.store)
  const persisterFn = persistence.workspace.persisterFn
  const request = vi.fn(async () => answer)
  const options = (staleTime = MINUTE) => ({
    queryKey: key,
    queryFn: request,
    staleTime,
    networkMode: 'offlineFirst' as const,
    persister: ((...[read, context, query]: Parameters<typeof persisterFn>) =>
      persisterFn(read, context, query, schema)) as never,
  })
  const read = (staleTime?: number) => client.fetchQuery(options(staleTime))
  return { client, persistence, request, read, options, entries: disk.entries, disk }
}

const flush = () => vi.advanceTimersByTimeAsync(10)

beforeEach(() => void vi.useFakeTimers({ now: 1_800_000_000_000 }))
afterEach(() => void vi.useRealTimers())

test('a restart serves the stored result at once, and reads again what may have changed since', async () => {
  const { read, disk } = open(database(), 'first')
  await read()
  await flush()

  const second = open(disk, 'second')
  const seen: unknown[] = []
  new QueryObserver(second.client, second.options()).subscribe(({ data }) => void seen.push(data))
  await flush()
  await flush()
  expect(seen).toContain('first')
  expect(seen.at(-1)).toBe('second')
})

test('a copy from an older release is read by the schema of this one', async () => {
  const { read, disk } = open(database(), { name: 'Home' })
  await read()
  await flush()
  const schema = record({ name: text, motto: text })
  vi.spyOn(console, 'warn').mockReturnValue()
  expect(await open(disk, 'fresh', schema).read()).toEqual({ name: 'Home', motto: '' })
  expect(await open(disk, 'fresh', listOf(text)).read()).toBe('fresh')
})

test('a copy is served for a day and not a millisecond longer', async () => {
  const { read, disk, entries } = open(database(), 'first')
  await read()
  await flush()
  vi.setSystemTime(1_800_000_000_000 + DAY)
  expect(await open(disk).read(Number.POSITIVE_INFINITY)).toBe('first')
  vi.setSystemTime(1_800_000_000_000 + DAY + 1)
  const late = open(disk)
  await late.persistence.workspace.garbageCollect('ada')
  expect(entries.size).toBe(0)
  expect(await late.read()).toBe('fresh')
})

test('a start deletes what somebody else has left', async () => {
  const { read, disk, entries } = open()
  await read()
  await flush()
  await open(disk).persistence.workspace.garbageCollect('ada')
  expect(entries.size).toBe(1)
  await open(disk).persistence.workspace.garbageCollect('')
  expect(entries.size).toBe(0)
})

test('what was fetched before a person left is not stored after it; what comes later is', async () => {
  const { client, persistence, entries } = open()
  client.setQueryData(key, 'before')
  await persistence.workspace.remove('ada')
  await persistence.workspace.persistQueries(client, { queryKey: key })
  expect(entries.size).toBe(0)

  vi.advanceTimersByTime(1)
  client.setQueryData(key, 'after')
  await persistence.workspace.persistQueries(client, { queryKey: key })
  expect([...entries.values()].join()).toContain('after')
})

test('a deleted entry does not come back with older data, and goes with its query', async () => {
  const { client, persistence, entries } = open()
  const detail = ['workspace', 'ada', 'detail', 'w1']
  client.setQueryData(detail, 'old')
  await persistence.workspace.removeQuery(detail)
  await persistence.workspace.persistQueries(client, { queryKey: detail, exact: true })
  expect(entries.size).toBe(0)

  vi.advanceTimersByTime(1)
  client.setQueryData(detail, 'new')
  await persistence.workspace.persistQueries(client, { queryKey: detail, exact: true })
  expect(entries.size).toBe(1)
  client.removeQueries({ queryKey: detail })
  await persistence.workspace.persistQueries(client, { queryKey: detail, exact: true })
  expect(entries.size).toBe(0)
})

test('an invalidated query asks the service instead of its stored copy', async () => {
  const { read, disk } = open(database(), 'first')
  await read()
  await flush()
  const second = open(disk, 'second')
  second.client.getQueryCache().build(second.client, { queryKey: key }).invalidate()
  expect(await second.read()).toBe('second')
})

test('missed events repeat a first read only when its request has gone out', async () => {
  const early = open()
  new QueryObserver(early.client, early.options()).subscribe(() => {})
  void readAgain(early.client, { queryKey: key })
  await flush()
  expect(early.request).toHaveBeenCalledTimes(1)

  const late = open()
  late.request.mockImplementationOnce(async () => {
    void readAgain(late.client, { queryKey: key })
    return 'old'
  })
  const observer = new QueryObserver(late.client, late.options())
  observer.subscribe(() => {})
  await flush()
  expect(observer.getCurrentResult().data).toBe('fresh')
})

test('one person leaves without the others; an ended session takes everybody, but not the public catalogue', async () => {
  const { client, persistence, entries } = open()
  const { purgeUser, expireSession } = createSessionTeardown(client, persistence)
  const keys = [
    ['workspace', 'ada', 'list'],
    ['workspace', 'bob', 'list'],
    ['user', 'profile', 'ada'],
    ['public-models', 'list'],
  ]
  for (const queryKey of keys) client.setQueryData(queryKey, 'x')
  await Promise.all(Object.values(persistence).map((store) => store.persistQueries(client, { queryKey: [] })))
  const left = () =>
    client
      .getQueryCache()
      .getAll()
      .map(({ queryKey }) => queryKey)

  await purgeUser('')
  expect(left()).toHaveLength(4)
  await purgeUser('ada')
  expect(left()).toEqual([keys[1], keys[3]])
  expect([...entries.keys()].join()).not.toContain('ada')
  await expireSession()
  expect(left()).toEqual([keys[3]])
  expect(entries.size).toBe(0)
})

test('without a browser database everything comes from the service', async () => {
  const persistence = createPersistence(undefined)
  await persistence.workspace.garbageCollect('ada')
  await expect(persistence.workspace.remove('ada')).resolves.toBeUndefined()
})

test('a browser database that never answers delays only the first read', async () => {
  const never = () => new Promise<never>(() => {})
  const disk = { ...database(), store: { get: never, set: never, delete: never, list: never } }
  const { client, persistence, read, request } = open(disk)
  const reading = read()
  await vi.advanceTimersByTimeAsync(2_000)
  expect(await reading).toBe('fresh')
  client.clear()
  void read()
  await flush()
  expect(request).toHaveBeenCalledTimes(2)
  const leaving = createSessionTeardown(client, persistence).expireSession()
  await vi.advanceTimersByTimeAsync(2_000)
  await leaving
})
