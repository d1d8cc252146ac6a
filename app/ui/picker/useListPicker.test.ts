import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'
import { useListPicker } from './useListPicker'

test.each([
  { startsIdle: false, afterRemoval: 0 },
  { startsIdle: true, afterRemoval: -1 },
])('the highlight follows its option and never passes to a neighbour (%j)', async (row) => {
  const list = (ids: string) => [...ids].map((id) => ({ id }))
  const options = ref(list('abcd'))
  const { active } = useListPicker({
    options,
    startsIdle: row.startsIdle,
    listId: 'list',
    onChoose: () => {},
  })
  active.value = 1
  options.value = list('dcba')
  await nextTick()
  expect(active.value).toBe(2)
  options.value = list('dca')
  await nextTick()
  expect(active.value).toBe(row.afterRemoval)
})
