import { expect, test } from 'vitest'
import { i18n, translate } from './i18n'

test('texts take names, counts and signs as they are', () => {
  i18n.global.setLocaleMessage('fa', {
    greeting: 'Hello {name}, write to a@b.test',
    chats: '{count} chat | {count} chats',
  })
  expect(translate('greeting', { name: 'Mina | {x}' })).toBe(
    'Hello \u2068Mina | {x}\u2069, write to a@b.test',
  )
  expect(translate('chats', {}, 1)).toBe('1 chat')
  expect(translate('chats', { count: '۵' }, 5)).toBe('۵ chats')
  expect(translate('not.there')).toBe('not.there')
})
