// @vitest-environment happy-dom
import { expect, it } from 'vitest'
import { useHidePersonalInfo } from './useHidePersonalInfo'

it.each([
  ['Ab1', 'Nb5'],
  ['س۱ @.', 'b۱ @.'],
  ['𝐀b', '𝐀i'],
  [undefined, ''],
])('masks %s as %s, only while hiding is on', (text, masked) => {
  const { hidePersonalInfo, mask } = useHidePersonalInfo()
  hidePersonalInfo.value = false
  expect(mask(text)).toBe(text ?? '')
  hidePersonalInfo.value = true
  expect(mask(text)).toBe(masked)
})
