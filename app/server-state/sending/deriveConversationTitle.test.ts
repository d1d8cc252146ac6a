import { expect, test } from 'vitest'
import { deriveConversationTitle } from './deriveConversationTitle'

test.each([
  ['Why is\nthe sky blue?', 'Why is'],
  ['\n\n  Two   blanks ', 'Two blanks'],
  ['', 'New conversation'],
  [
    'A question that goes on and on until it no longer fits into the sidebar',
    'A question that goes on and on until it no longer fits into…',
  ],
])('the title of %j', (content, title) => {
  expect(deriveConversationTitle(content, 'New conversation')).toBe(title)
})
