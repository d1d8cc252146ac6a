// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { h, nextTick, shallowRef } from 'vue'
import { createTranslatableApp } from './createTranslatableApp'

const element = (text: Text) =>
  Object.assign(document.createElement('font'), { textContent: `¿${text.data}?` })

test.each<[string, (texts: Text[]) => void]>([
  [
    'Chrome',
    (texts) => {
      for (const text of texts) text.replaceWith(element(text))
    },
  ],
  [
    'Safari',
    (texts) => {
      const paragraph = texts[0]!.parentNode!
      for (const text of texts) text.remove()
      paragraph.append(...texts.map(({ data }) => `¿${data}?`))
    },
  ],
])('texts side by side still change once %s has translated them', async (_, translate) => {
  const words = shallowRef(['one', 'two', 'three'])
  const container = document.body.appendChild(document.createElement('div'))
  createTranslatableApp({ render: () => h('p', [...words.value]) }).mount(container)
  translate([...container.firstChild!.childNodes].filter((node) => node instanceof Text))
  await nextTick()
  expect(container.textContent).toBe('¿one?¿two?¿three?')
  words.value = ['ONE', 'two', 'THREE']
  await nextTick()
  expect(container.textContent).toBe('ONE¿two?THREE')
})
