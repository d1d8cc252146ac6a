import type { UserMessage } from '@api/records'
import { expect, test } from 'vitest'
import { minute, question } from '../testing/records'
import { isCopyOf } from './isCopyOf'

const sent = { uid: 'sara', content: 'Tea or coffee?', attachments: [], after: minute(1) }
const contentParts: UserMessage['contentParts'] = [{ type: 'image', image: '/plan.png' }]

test.each<[string, Partial<UserMessage>, object, boolean]>([
  ['the same words, stored later', {}, {}, true],
  ['spaces at its ends', { content: ' Tea or coffee?\n' }, {}, true],
  ['other words', { content: 'Tea, or coffee?' }, {}, false],
  ['another writer', { userId: 'omid' }, {}, false],
  ['the newest time known when sending', { createdAt: minute(1) }, {}, false],
  ['a file that was not sent', { contentParts }, {}, false],
  ['a file, if it is unknown how many were sent', { contentParts }, { attachments: undefined }, true],
  ['any time, if none was known when sending', {}, { after: null }, false],
])('a stored message with %s', (_, stored, known, expected) => {
  const message = question({ content: 'Tea or coffee?', createdAt: minute(2), ...stored })
  expect(isCopyOf({ ...sent, ...known }, message)).toBe(expected)
})
