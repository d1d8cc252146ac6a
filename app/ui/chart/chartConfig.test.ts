import { expect, test } from 'vitest'
import { chartStyleText } from './chartConfig'

test('a series colours itself in both themes, or in each its own way', () => {
  expect(chartStyleText('chart-1', { day: { label: 'Day' } })).toBeUndefined()
  const text = chartStyleText('chart-1', {
    used: { color: 'red' },
    left: { theme: { light: 'white', dark: 'black' } },
    late: { theme: { dark: 'blue' } },
    day: { label: 'Day' },
  })
  expect(text?.replace(/\s+/g, ' ')).toBe(
    ' [data-chart="chart-1"] { --color-used: red; --color-left: white; }' +
      ' .dark [data-chart="chart-1"] { --color-used: red; --color-left: black; --color-late: blue; }',
  )
})
