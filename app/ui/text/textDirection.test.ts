import { expect, test } from 'vitest'
import { type Direction, textDirection } from './textDirection'

test.each<[string, Direction | undefined, boolean, Direction | undefined]>([
  ['سلام world and more words', undefined, false, 'rtl'],
  ['React یک کتابخانه است', undefined, false, 'rtl'],
  ['The word سلام means hello', undefined, false, 'ltr'],
  ['۱۲۳ 456', undefined, false, undefined],
  ['React', undefined, true, undefined],
  ['Visual Studio Code ', undefined, true, undefined],
  ['This sample ', undefined, true, 'ltr'],
  ['Brain: هیچ', 'rtl', true, 'rtl'],
  ['React', 'rtl', true, 'rtl'],
  ['Hello there.', 'rtl', false, 'ltr'],
  ['The word سلام means hello', 'rtl', false, 'ltr'],
  ['Machine learning چیست', 'rtl', false, 'rtl'],
  ['CSS (Cascading Style Sheets): ظاهر', 'rtl', false, 'rtl'],
  ['React (کتابخانه) و Vue (چارچوب)', 'rtl', false, 'rtl'],
  ['React و Vue: How are you? یعنی چه', 'rtl', false, 'rtl'],
  ['An English sentence in a Persian answer', 'rtl', true, 'ltr'],
  ['npm run dev', 'rtl', true, 'rtl'],
  ['iPhone 15 Pro Max یا Pixel 9؟', 'ltr', false, 'rtl'],
  ['نشانی: https://example.com/a/very/long/path/to/it', 'rtl', false, 'rtl'],
  ['سلام means hello', 'ltr', true, 'ltr'],
  ['I found this in "نان‌وایی سپیدار":', 'rtl', false, 'ltr'],
  ['"سلام" is how people greet each other', 'rtl', false, 'ltr'],
  ['React «هوک‌ها»', 'rtl', false, 'rtl'],
  ['ترجمهٔ "How are you?"', 'ltr', false, 'rtl'],
  ['ایمیل به john.smith@example.com', 'ltr', false, 'rtl'],
  ['React یک کتابخانه است', 'ltr', false, 'rtl'],
  ['Hi: سلام', 'ltr', false, 'ltr'],
  ['برای نصب از pip install numpy استفاده کنید', 'ltr', false, 'rtl'],
])('%s, in a text that runs %s (waits: %s), runs %s', (text, around, waits, expected) => {
  expect(textDirection(text, around, waits)).toBe(expected)
})
