import { expect, it } from 'vitest'
import { attachmentDownloadName } from './attachmentDownloadName'

it.each([
  ['its own name, never a path', { filename: '../plan.pdf', url: '/files/1' }, '', '..-plan.pdf'],
  [
    'the one in its address',
    { filename: null, url: 'https://files.test/a/my%20plan.pdf?x=1' },
    '',
    'my_plan.pdf',
  ],
  ['what it is', { filename: null, url: 'https://files.test/a/1' }, 'image/svg+xml', 'image.svg'],
  ['what little is known', { filename: null, url: 'data:,x' }, '', 'image'],
])('a saved file is called by %s', (_, attachment, type, name) => {
  expect(attachmentDownloadName({ kind: 'image', ...attachment }, { type })).toBe(name)
})
