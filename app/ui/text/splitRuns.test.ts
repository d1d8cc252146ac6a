import { expect, test } from 'vitest'
import { splitLine, splitRuns, splitWhole, type TextRun } from './splitRuns'

/** Puts each run with its own direction in braces, except for commas and quotes. */
const show = (runs: TextRun[]) =>
  runs.map((run) => (run.class && !'،«»'.includes(run.text) ? `{${run.text}}` : run.text)).join('')

test.each([
  // Groups of digits, in all three scripts.
  'کارت {6037 9911 2233 4455} و {۶۰۳۷ ۹۹۱۱ ۲۲۳۳ ۴۴۵۵}',
  'کارت {6037 99}',
  'تلفن {0912 345 6789} یا {021-8888-1234}. {(021) 8888 1234}، {+98 21 8888 1234}',
  'از {2024-05-12} تا {2024-05-13 14:30} و {2024/05/12 14:30}',
  'سن 18 - 25 سال، سال‌های 2020-2024 و 1 2 3، فصل {2024-25} تا {۱۴۰۳-۰۲}، ساعت 9:00-17:00',
  // Formulas.
  'پاسخ {12 - 5 = 7} و {100 - 20 / 4 = ?} و {(12 + 5) × 2 = ۳۴} است',
  'حاصل {5 + 3 = ؟} و {2³ = 8}، ابعاد {10 x 20 cm} یا {1920x1080}، {2 × 3 kg} سیب',
  'حاصل {۱/۲ + ۱/۴ = ۳/۴} و {√۱۶ = ۴} و {3 × (−2) = −6}، اما ۱/۲ لیوان تا ۱۴۰۳/۰۲/۱۵',
  'إذا كان {٥ > ٣} و{٠ ≤ x < ١} فإن {|x - 2| = 2 - x}',
  'تابع {f(x) = 2x + 1}، جملهٔ {3(x + 2) - 1}، نقطهٔ {(2, 3)}، بازهٔ {[0, 1]} و سال (2024)',
  'واکنش {Zn → Zn²⁺ + 2e⁻} با یون {Na⁺}، قیمت {100 → 120} تومان',
  'شرط {i < 10 && j != 5} و نوع {List<String>} در {</div>}، {x = 5;} و {5 + … = 12}',
  'فاکتوریل {5! - 3! = 114}، {n! = n × (n - 1)!} و {5! + 1 = 121}! با {(React, Vue)}!',
  'حاصل {10 - (3 + 2)} و هنوز ناتمام {1/2 + 1/4 =}',
  // The mark of a question before it is no unknown.
  'این چیست؟ {<div id="a">}',
  // With words on the left side.
  '۲۰٪ از ۵۰ = ۱۰، سن علی + ۵ = ۱۷، سن > 18 و دما ≥ 30، اما سرعت = {120 / 2 = 60 km/h}',
  // At the beginning of a text.
  '{۱-} {x + 1 = 5} را حل کنید',
  '{(۴)} {۲ × ۳ = ۶}',
  '{10-15} دقیقه',
  '• {x = 5} جواب است',
  // Quantities.
  'حجم {42 KB}، {3.5 GHz}، {120 km/h} و {20-25 °C} در {12 May} 2024، ساعت {10:30 AM}',
  'فشار {120/80 mmHg}، {1/2 cup} آرد در {U.S.} و {e.g.} با {J.R.R.} Tolkien',
  'از 3 API و 2024 React با 4K',
  '{-5%} تا {50%} با {$9.99} یا {25$} و {√2}',
  // Addresses and names whose signs stand at an end.
  'به {https://example.com/a?b=1}، {~/notes/} و {7@example}.com',
  'مع {C++} و{.NET}',
  'فایل منو.png',
  'زبان {C++} و {C#} با {.NET}، {print()}، {%d} و {--force}',
  'نسخهٔ {1.2.3-beta}، {3.x} و {2024-report}.pdf',
  'برای iOS {17+} و Python {3.10+}، تلفظ {/həˈloʊ/} و {/usr/bin}',
  // Latin questions and quotes.
  'Good {morning!} — صبح بخیر!',
  'یعنی How are {you?} «Thank {you.}» نه React! گفت: {"The answer is 42."} و رفت',
  'خطای {#DIV/0!} و {#REF!} با {\\(name)} و {%d%n}',
  'آرایش {[Ar] 3d⁶ 4s²} است',
  // Arrows between words are turned.
  'فایل{ }{→}{ }تنظیمات',
])('%s', (text) => expect(show(splitRuns(text.replace(/[{}]/g, '')))).toBe(text))

test.each(['1/', '1 - ', 'a - ', '((1', '1:', '|a', '"a '])('thousands of "%s" don\'t hang', (unit) => {
  expect(show(splitRuns(`ا ${unit.repeat(5000)}`)).replace(/[{}]/g, '')).toHaveLength(2 + unit.length * 5000)
})

test.each(['(۱٫۵ + ۲) × ۲', '(۱٬۵۰۰ − ۲) × ۲', '(٥ + ٢) × ٢'])(
  '%s keeps the order of its brackets',
  (sum) => {
    expect(splitRuns(sum)[0]!.class).toBe('ltr-run ltr-run-arabic')
  },
)

test.each([
  ['x، y و z', '،'],
  ['مالیات (9%): 112,500 ریال', ':'],
  ['در Excel «Sheet1» را', '«'],
  ['«React»: Hello', '»'],
])('what stands around the sign in "%s" has the right-to-left order', (text, sign) => {
  expect(splitRuns(text)).toContainEqual({ text: sign, class: 'rtl-run' })
})

test('a text with too many of them stays whole', () => {
  expect(splitRuns('-5 '.repeat(1000))).toHaveLength(1)
})

test('a Persian quote in an English text keeps its mark and the order of its numbers', () => {
  expect(show(splitRuns('"سلام!" means hello (سلام).', 'ltr'))).toBe('"{سلام!}" means hello (سلام).')
  expect(show(splitRuns('Write "کارت 6037 9911 2233" or 20%.', 'ltr'))).toBe(
    'Write "کارت {6037 9911 2233}" or 20%.',
  )
  expect(splitRuns('The sum ۲ + ۲ = ۴', 'ltr')[1]).toEqual({
    text: '۲ + ۲ = ۴',
    class: 'ltr-run ltr-run-isolated',
  })
})

test('a line or cell of numbers runs left to right as a whole, on the side of the text around it', () => {
  expect(show(splitRuns('18 - 25'))).toBe('18 - 25')
  expect(show(splitWhole('18 - 25'))).toBe('{18 - 25}')
  expect(show(splitWhole('۲، ۳، ۵'))).toBe('۲، ۳، ۵')
  expect(splitLine('\n18 - 25', 'rtl')).toEqual([
    { text: '\n' },
    { text: '18 - 25', class: 'ltr-run starts-rtl' },
  ])
})

test('a line that begins with a Latin name or a number still runs right to left', () => {
  expect(splitLine('React چیست؟', 'rtl')).toEqual([{ text: 'React چیست؟', class: 'starts-rtl' }])
  expect(splitLine('+5 امتیاز', 'rtl')[0]).toEqual({ text: '+5', class: 'ltr-run starts-rtl' })
})
