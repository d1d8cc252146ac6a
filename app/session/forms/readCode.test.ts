import { expect, it } from 'vitest'
import { readCode } from './readCode'

it.each([' 019 345 ', '۰۱۹۳۴۵', '٠١٩٣٤٥', '０１９３４５'])('reads %s as a code', (typed) => {
  expect(readCode(typed)).toBe('019345')
})
