import { expect, test } from 'vitest'
import { previewOf } from './messagePreview'

test.each([
  ['## Title\n- **one**\n> two', 'Title one two'],
  ['The area is $\\sqrt{\\pi}$ for $x = 2$.', 'The area is … for x = 2.'],
  ['* **Note**: *2*3* is `six`!\n* 2 * 3', 'Note: 2*3 is six! 2 * 3'],
  ['- [x] Tent\n- [ ] Stove', 'Tent Stove'],
  ['C# and issue #4', 'C# and issue #4'],
  ['Between $5 and $10', 'Between $5 and $10'],
  ['See [the guide](https://example.org/a_(b) "Guide") and ![a cat](cat.png)', 'See the guide and a cat'],
  ['Run this:\n```sh\nls\n```\nDone', 'Run this: Done'],
  ['```sh\nls\n```', 'ls'],
  ['$$\\Delta = 25 - 24$$', '\\Delta = 25 - 24'],
  ['\\[x = 1\\]', 'x = 1'],
])('%j is previewed as %j', (content, preview) => {
  expect(previewOf(content)).toBe(preview)
})
