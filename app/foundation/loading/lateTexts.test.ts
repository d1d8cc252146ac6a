// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { setLocale, translate } from '../i18n/i18n'
import { addLateTexts, type TextBundle } from './lateTexts'

const bundle = (load: (code: string) => Promise<Record<string, string>>) => {
  const loader = (code: string) => async () => ({ default: await load(code) })
  return { en: loader('en'), ja: loader('ja') } as TextBundle
}

test('what opens while another language loads is shown in the present one', async () => {
  let release = () => {}
  const slow = new Promise<void>((resolve) => {
    release = resolve
  })
  await setLocale('en')
  addLateTexts(bundle((code) => (code === 'ja' ? slow : Promise.resolve()).then(() => ({}))))
  const change = setLocale('ja')
  addLateTexts(bundle(async (code) => ({ greeting: `Hello in ${code}` })))
  await vi.waitFor(() => expect(translate('greeting')).toBe('Hello in en'))
  release()
  await change
  expect(translate('greeting')).toBe('Hello in ja')
})
