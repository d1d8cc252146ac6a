import { expect, test } from 'vitest'
import { matchCommands } from './matchCommands'

const COMMANDS = [
  { id: 'pin', label: 'سنجاق کردن', keywords: 'top' },
  { id: 'unpin', label: 'إلغاء التثبيت', keywords: 'top' },
  { id: 'model', label: 'Đổi mô hình', keywords: 'switch' },
  { id: 'model-page', label: 'گفت‌وگوی مدل', keywords: 'specs' },
  { id: 'delete', label: '会話を削除', keywords: 'remove trash' },
]
const found = (query: string, commands = COMMANDS) => matchCommands(commands, query).map(({ id }) => id)

test.each([
  ['', ['pin', 'unpin', 'model', 'model-page', 'delete']],
  ['del', ['delete']],
  ['PIN', ['pin']],
  ['model', ['model', 'model-page']],
  ['model-p', ['model-page']],
  ['page', ['model-page']],
  ['tra', ['delete']],
  ['كردن', ['pin']],
  ['گفتوگوي', ['model-page']],
  ['doi', ['model']],
  ['削除', ['delete']],
  ['تثبيت', ['unpin']],
  ['-', []],
  ['usr', []],
])('"/%s" finds %j', (query, ids) => {
  expect(found(query)).toEqual(ids)
})

test('a disabled command that is named exactly stands alone', () => {
  const commands = COMMANDS.map((command) =>
    command.id === 'model' ? { ...command, disabledReason: 'Not here' } : command,
  )
  expect(found('model', commands)).toEqual(['model'])
  expect(found('mode', commands)).toEqual(['model', 'model-page'])
})
