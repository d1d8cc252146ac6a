// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { toast } from 'vue-sonner'
import { addTexts } from '@/foundation/i18n/i18n'
import { DEFAULT_LOCALE } from '@/foundation/i18n/locales'
import { useFileSave } from './useFileSave'

addTexts(DEFAULT_LOCALE, { 'file-ready-named': '{name}', share: 'share' })

test('on an iPhone’s home screen, one press shares all files of a message', async () => {
  const share = vi.fn()
  Object.assign(navigator, { standalone: true, share })
  async function* load() {
    yield { blob: new Blob(['1']), filename: 'first.csv' }
    yield { blob: new Blob(['2']), filename: 'second.csv' }
  }
  await useFileSave().saveFiles(load())
  await vi.waitFor(() => expect(toast.getToasts()).toMatchObject([{ title: 'first.csv, second.csv' }]))
  const [notice] = toast.getToasts()
  Reflect.get(notice!, 'action').onClick()
  expect(share.mock.calls[0]![0].files.map(({ name }: File) => name)).toEqual(['first.csv', 'second.csv'])
})
