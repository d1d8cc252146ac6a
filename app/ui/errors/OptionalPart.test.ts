// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { type FunctionalComponent, h, nextTick } from 'vue'
import OptionalPart from './OptionalPart.vue'

const Row: FunctionalComponent<{ title?: string }> = ({ title }) => h('b', title!.trim())
Row.props = ['title']

const List: FunctionalComponent<{ titles: (string | undefined)[] }> = ({ titles }) =>
  titles.map((title) => h(OptionalPart, { of: title, silent: true }, () => h(Row, { title })))
List.props = ['titles']

test('a row that cannot be drawn takes away only itself, until its record changes', async () => {
  const report = vi.fn()
  vi.stubGlobal('reportError', report)
  const list = mount(List, { props: { titles: ['one', undefined, 'three'] } })
  await nextTick()
  const shown = () => list.findAll('b').map((row) => row.text())
  expect(shown()).toEqual(['one', 'three'])
  expect(report).toHaveBeenCalledOnce()
  await list.setProps({ titles: ['one', 'two', 'three'] })
  await nextTick()
  expect(shown()).toEqual(['one', 'two', 'three'])
})
