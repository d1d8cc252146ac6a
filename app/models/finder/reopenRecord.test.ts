import { expect, test } from 'vitest'
import { shouldReopenFinder } from './reopenRecord'

test.each([
  ['{"path":"/models/","at":40000}', true],
  ['{"path":"/models","at":39999}', false],
  ['{"path":"/models","at":100001}', false],
  ['{"path":"/chat","at":100000}', false],
  ['{"path":"/models","at":"100000"}', false],
  ['null', false],
  ['{', false],
  [null, false],
])('the record %s reopens the finder: %s', (record, reopens) => {
  expect(shouldReopenFinder(record, '/models', 100_000)).toBe(reopens)
})
