// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h, withDirectives } from 'vue'
import { clickTrackDirective } from './clickTrackDirective'
import { tagQueues } from './useMarketingTracking'

test('a click is reported after its handler, and not at all without one', async () => {
  const order: unknown[] = []
  tagQueues.meta.connect((command, event) => order.push([command, event]))
  const onClick = async () => {
    await new Promise((resolve) => setTimeout(resolve))
    order.push('handled')
  }
  const click = (value: object) =>
    mount(() => withDirectives(h('button'), [[clickTrackDirective, value]])).trigger('click')

  await click({ meta: { event: 'Ignored' } })
  await click({ onClick, meta: { event: 'Download', custom: true } })
  await vi.waitFor(() => expect(order).toEqual(['handled', ['trackCustom', 'Download']]))
})
