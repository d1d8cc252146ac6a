// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { MixedText } from './MixedText'

test.each([
  ['Eve\u2069\u202e', 'Eve'],
  ['Eve\u2067', 'Eve'],
  ['by \u2068علی!\u2069', 'by \u2068علی!\u2069'],
])('%j turns around nothing that follows it', (text, shown) => {
  expect(mount(MixedText, { props: { text } }).text()).toBe(shown)
})
