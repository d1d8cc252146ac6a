import { expect, it } from 'vitest'
import { startTestService } from '../testing/startTestService'
import { seedSamples } from './seedSamples'

it('fills an empty service with conversations that are whole', async () => {
  const { store, origin, createAccount } = await startTestService()
  const people = await seedSamples({ store, origin }, createAccount)
  expect(new Set(people.map(({ password }) => password)).size).toBe(4)

  const count = (sql: string) => store.one<{ count: number }>(`SELECT count(*) AS count FROM ${sql}`)!.count
  expect(count('conversations')).toBeGreaterThan(130)
  expect(count(`messages WHERE trim(content) = ''`)).toBe(0)
  expect(count(`conversations WHERE lastMessage IS NULL OR title = ''`)).toBe(0)
  expect(count(`conversations WHERE history IS NOT NULL`)).toBe(1)
  expect(
    store.one('SELECT max(n) AS n FROM (SELECT count(*) AS n FROM messages GROUP BY conversationId)'),
  ).toMatchObject({ n: 600 })
  expect(store.all('SELECT count(*) AS n FROM brain_entries GROUP BY brainId ORDER BY n')).toMatchObject([
    { n: 10 },
    { n: 60 },
    { n: 450 },
  ])
})
