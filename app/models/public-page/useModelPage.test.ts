// @vitest-environment happy-dom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { watch } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { useModelPage } from './useModelPage'

async function visit(address: string) {
  const component = { render: () => null }
  const routes = [
    { path: '/elsewhere', component },
    { path: '/models/:name(.*)*', component },
  ]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/elsewhere')
  await router.push(address)
  let page!: ReturnType<typeof useModelPage>
  const setup = () => {
    page = useModelPage()
    return () => null
  }
  mount({ setup }, { global: { plugins: [router] } })

  async function settledAddress() {
    await flushPromises()
    return router.currentRoute.value.fullPath
  }
  return { ...page, router, settledAddress }
}

test('fast steps make one history entry, and the sheet never returns to an earlier model', async () => {
  const { openModel, closeModel, activeModelName, router, settledAddress } = await visit('/models')
  const shown: unknown[] = []
  watch(activeModelName, (name) => shown.push(name), { flush: 'sync' })
  for (const name of ['a', 'b', 'vendor/model #2']) openModel(name)
  expect(await settledAddress()).toBe('/models/vendor/model%20%232')
  expect(shown).toEqual(['a', 'b', 'vendor/model #2'])

  closeModel()
  expect(await settledAddress()).toBe('/models')
  router.back()
  expect(await settledAddress()).toBe('/elsewhere')
})

test('a visitor who came by link stays on the page after stepping and closing', async () => {
  const { openModel, closeModel, activeModelName, settledAddress } = await visit(
    '/models/vendor/model%20%232',
  )
  expect(activeModelName.value).toBe('vendor/model #2')
  openModel('b')
  closeModel()
  expect(await settledAddress()).toBe('/models')
})

test.each([
  ['/models#m/elm/reasoner', '/models/elm/reasoner', 'elm/reasoner'],
  ['/models/a#m/b', '/models/a#m/b', 'a'],
  ['/models/a/', '/models/a/', 'a'],
  ['/models#m/', '/models#m/', null],
  ['/models#m/%E0%A4', '/models#m/%E0%A4', null],
  ['/models#finder', '/models#finder', null],
])('%s becomes %s', async (address, rewritten, name) => {
  const { activeModelName, settledAddress } = await visit(address)
  expect(await settledAddress()).toBe(rewritten)
  expect(activeModelName.value).toBe(name)
})
