import { expect, test } from 'vitest'
import { addTexts, translate } from './i18n'

test('texts take names, counts and signs as they are', () => {
  addTexts('fa', {
    greeting: 'Hello {name}, write to a@b.test',
    chats: '{count} chat | {count} chats',
  })
  expect(translate('greeting', { name: 'Mina | {x}' })).toBe('Hello Mina | {x}, write to a@b.test')
  expect(translate('chats', 1)).toBe('۱ chat')
  expect(translate('chats', { count: 1200 }, 5)).toBe('۱٬۲۰۰ chats')
  expect(translate('not.there')).toBe('not.there')
})

test('a name whose signs would change sides is isolated', () => {
  addTexts('fa', { deleted: '«{name}» حذف شد', gone: '“{name}” is gone' })
  const deleted = (name: string) => translate('deleted', { name })
  expect(deleted('Plan B (v2)!')).toBe('«\u2068Plan B (v2)!\u2069» حذف شد')
  expect([deleted('Plan B'), deleted('خرید!'), deleted('React چیست؟')].join()).not.toContain('\u2068')
  expect(translate('gone', { name: 'خرید!' })).toContain('\u2068')
  expect(translate('gone', { name: '\u2068خرید!\u2069' })).toBe('“\u2068خرید!\u2069” is gone')
  expect(translate('gone', { name: 'Plan\u202e B' })).toBe('“Plan B” is gone')
})
