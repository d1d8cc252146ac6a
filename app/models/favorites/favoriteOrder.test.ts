import { expect, test } from 'vitest'
import { favoriteNamesFromPayload, favoritePayloadFromNames, reorderByKeys } from './favoriteOrder'

test('only what is named changes places', () => {
  const reorder = (keys: string) => reorderByKeys([...'abcd'], [...keys], (key) => key).join('')
  expect(reorder('db')).toBe('adcb')
  expect(reorder('xdcba')).toBe('dcba')
  expect(reorder('')).toBe('abcd')
})

test('the order survives the journey', () => {
  const payload = favoritePayloadFromNames(['x', 'y'])
  expect(payload).toEqual([
    { modelName: 'x', index: 0 },
    { modelName: 'y', index: 1 },
  ])
  expect(favoriteNamesFromPayload(payload.reverse())).toEqual(['x', 'y'])
})
