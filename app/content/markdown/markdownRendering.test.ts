// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { h } from 'vue'
import { DrawnBlock } from './drawing/DrawnBlock'
import { createAnswerReader } from './reading/answerReader'
import type { AnswerBlock } from './reading/parseBlocks'
import { visibleText } from './testing/visibleText'

vi.mock('@/foundation/runtime/runtimeConfig', () => ({
  runtimeConfig: () => ({ API_ENDPOINT: 'https://api.example' }),
}))
vi.mock('./drawing/TableFrame.vue', () => ({
  default: {
    inheritAttrs: false,
    render: (frame: { $slots: { default(): unknown } }) => frame.$slots.default(),
  },
}))
vi.mock('../diagram/DiagramBlock.vue', () => ({
  default: () => {
    throw new Error('Broken')
  },
}))
vi.mock('../code/CodeBlock.vue', () => ({
  default: ({ node }: { node: { code: string } }) => h('pre', node.code),
}))
vi.mock('./formulas/FormulaView.vue', () => ({
  default: ({ tex, isDisplay, punctuation }: Record<string, string>) =>
    `${isDisplay ? `⟦${tex}⟧` : `⟨${tex}⟩`}${punctuation}`,
}))

const r = String.raw
const same = (text: string): [string, string] => [text, text]
const link = (address: string, text = address) => `<a ${address}>${text}</a>`
const table = (head: string[], row: string[]) =>
  `<table><thead><tr><th>${head.join('</th><th>')}</th></tr></thead><tbody><tr><td>${row.join('</td><td>')}</td></tr></tbody></table>`

/** A text and what is drawn: ⟨inline formula⟩, ⟦display formula⟧, and ¶ between blocks. */
const TEXTS: [string, string][] = [
  // A formula ends at its closer.
  ['$$E = mc^2$$.\n\nThe **rest**.', '⟦E = mc^2⟧. ¶ The <strong>rest</strong>.'],
  ['$$E = mc^2$$, where m is mass.\n\nNext', '⟦E = mc^2⟧, where m is mass. ¶ Next'],
  ['$$\na\n=\nb\n- c\n$$ which is all.\n\nNext', '⟦a\n=\nb\n- c⟧which is all. ¶ Next'],
  ['\\[ a + b \\].\n\nNext', '⟦a + b⟧. ¶ Next'],
  ['So:\n\\[\nx \\\\[2pt]\n\ny\n\\]،\nبعد', 'So: ¶ ⟦x \\\\[2pt]\n\ny⟧، ¶ بعد'],
  ['> $$\n> x^2\n> $$\n> Said he.', '<blockquote>⟦x^2⟧Said he.</blockquote>'],
  ['1. Step\n   $$\n   x^2\n   $$\n2. Next', '<ol><li>Step⟦x^2⟧</li><li>Next</li></ol>'],
  ['It is $$\nx\n=\n1\n$$\nand so on.\n\n$$y$$', 'It is⟦x\n=\n1⟧ ¶ and so on. ¶ ⟦y⟧'],
  [
    'So:\n\\begin{align}\na &= b \\\\\n\n&= c\n\\end{align}\nThe **rest**.',
    'So: ¶ ⟦\\begin{align}\na &amp;= b \\\\\n\n&amp;= c\n\\end{align}⟧ ¶ The <strong>rest</strong>.',
  ],
  ['\\begin{equation} a = b \\end{equation}', '⟦\\begin{equation} a = b \\end{equation}⟧'],
  // An opener without a closer is text.
  ['\\begin{align}\na = b\n\n## Title', '\\begin{align}<br>a = b ¶ <h2 aria-level="4">Title</h2>'],
  ['$$ is the id of the shell.\n\nAnd $$x$$ too.', '$$ is the id of the shell. ¶ And ⟦x⟧ too.'],
  ['$$\nx = 1\n\n## Title\n\n$$y$$', '$$<br>x = 1 ¶ <h2 aria-level="4">Title</h2> ¶ ⟦y⟧'],
  ['\\[1\\] Smith, 2020.\n\\[2\\] Jones \\[sic\\].', '[1] Smith, 2020.<br>[2] Jones [sic].'],
  ['\\[ x = 1\n\nThe **end**.', '[ x = 1 ¶ The <strong>end</strong>.'],
  // Formulas inside a line or a cell.
  ['**Energy:** $$E = mc^2$$', '<strong>Energy:</strong> ⟦E = mc^2⟧'],
  [r`- Area: \[ \pi r^2 \]`, r`<ul><li>Area: ⟦\pi r^2⟧</li></ul>`],
  [r`$2 + 2$, $5$, $2\pi r$, $ x^2 $ and \( a*b*c \).`, r`⟨2 + 2⟩, ⟨5⟩, ⟨2\pi r⟩, ⟨x^2⟩ and ⟨a*b*c⟩.`],
  [r`مقدار $x_1$، و $\text{سرعت} = v$ است`, r`مقدار ⟨x_1⟩، و ⟨\text{سرعت} = v⟩ است`],
  ['変数$x$は$a^2$です。', '変数⟨x⟩は⟨a^2⟩です。'],
  ['| $|x|$ | b |\n|---|---|\n| $P(A|B)$ | `a|b` |', table(['⟨|x|⟩', 'b'], ['⟨P(A|B)⟩', '<code>a|b</code>'])],
  ['| a | b |\n|---|---|\n| $\\|v\\|$ | $a \\| b$ |', table(['a', 'b'], ['⟨\\|v\\|⟩', '⟨a | b⟩'])],
  ['| a ($) | b ($) |\n|---|---|\n| $$ | $$ |', table(['a ($)', 'b ($)'], ['$$', '$$'])],
  ["$x'$, $f''$ and $g(x)'$", "⟨x'⟩, ⟨f''⟩ and ⟨g(x)'⟩"],
  // Prices and variables.
  same('Earn $5k+ or pay 3$.'),
  same('Now $19 (was $29) + 10$'),
  same("Set $files=$(ls) and echo '$a','$b'"),
  ['قیمت 5$، و دیگری 10$ است.', 'قیمت <span>5$</span>، و دیگری <span>10$</span> است.'],
  [
    'از $۵ تا $۱۰، یا ۲۰$ و ۳۰$.',
    'از <span>$۵</span> تا <span>$۱۰</span>، یا <span>۲۰$</span> و <span>۳۰$</span>.',
  ],
  ['A $5 ticket ($n$ people)', 'A $5 ticket (⟨n⟩ people)'],
  same('$HOME/$USER, $PATH:$HOME/bin and $(pwd)/$(date).'),
  same('From $5-$10, $5/month or 50$, US$ 5 and CA$ 7.'),
  same('Cuesta 5 $ y 10 $, o $5 y 10$.'),
  same('価格は$5から$10、または$20と30$です。'),
  same('Cheap ($), fair ($$) or dear ($$$): $$ - $$$.'),
  ['It is $5, see `a$` or `$b`.', 'It is $5, see <code>a$</code> or <code>$b</code>.'],
  ['**$5** or **10$**', '<strong>$5</strong> or <strong>10$</strong>'],
  // Marks.
  same('Match [^a-z], [^0-9] or [^,]'),
  same('a^2+b^2=c^2, x^2y^3 and 2^10/2^5'),
  same('期間は3~5日、費用は10~20万円です'),
  same('About ~5 km, 10~20~30 or ~/a:~/b'),
  [
    'H~2~O, C~6~H~12~O~6~, x^2^ and 1^st^.',
    'H<sub>2</sub>O, C<sub>6</sub>H<sub>12</sub>O<sub>6</sub>, x<sup>2</sup> and 1<sup>st</sup>.',
  ],
  ['これは**「重要」**です', 'これは<strong>「重要」</strong>です'],
  ['**注意：**Python很**好。**对', '<strong>注意：</strong>Python很<strong>好。</strong>对'],
  ['**스크립트(script)**는 ~~"옛"~~것', '<strong>스크립트(script)</strong>는 <s>"옛"</s>것'],
  ['و**«الكتاب»**', 'و<strong>«الكتاب»</strong>'],
  ['**«کتاب»**\u200cها و _دفتر_\u200cها', '<strong>«کتاب»</strong>\u200cها و <em>دفتر</em>\u200cها'],
  [
    'これは==大切==で**太字*斜体*です**ね',
    'これは<mark>大切</mark>で<strong>太字<em>斜体</em>です</strong>ね',
  ],
  ['نام_فایل_من و 2 * 3 * 4', 'نام_فایل_من و <span>2 * 3 * 4</span>'],
  // Addresses.
  [
    'ببین https://a.example/x، و www.b.example؟',
    `ببین ${link('https://a.example/x')}، و ${link('http://www.b.example', 'www.b.example')}؟`,
  ],
  [
    '詳細はhttps://a.example/x。次はhttps://b.example/を参照',
    `詳細は${link('https://a.example/x')}。次は${link('https://b.example/')}を参照`,
  ],
  ['（https://a.example/docsです）', `（${link('https://a.example/docs')}です）`],
  [
    'https://a.example/wiki/東京 です',
    `${link('https://a.example/wiki/%E6%9D%B1%E4%BA%AC', 'https://a.example/wiki/東京')} です`,
  ],
  ['(see https://a.example/A_(b)).', `(see ${link('https://a.example/A_(b)')}).`],
  [
    '**https://a.example/_x_y**, me@a.example.',
    `<strong>${link('https://a.example/_x_y')}</strong>, ${link('mailto:me@a.example', 'me@a.example')}.`,
  ],
  [
    '[x](<https://a.example/a b>) <https://a.example/c d>',
    `${link('https://a.example/a%20b', 'x')} ${link('https://a.example/c%20d', 'https://a.example/c d')}`,
  ],
  ['[https://a.example](https://b.example)', link('https://b.example', 'https://a.example')],
  ['[a](//other.example) [b](/auth/handoff) [c](https:/auth/x)', 'a b c'],
  ['ببین https://a.example/x.سپس برو', `ببین ${link('https://a.example/x')}.سپس برو`],
  // Text never vanishes.
  ['See [](https://a.example)', `See ${link('https://a.example')}`],
  [
    'Sources:\n\n[1]: https://a.example\n[Note]: none',
    `Sources: ¶ [1]: ${link('https://a.example')} ¶ [Note]: none`,
  ],
  ['| a |\n|---|\n| one | two |', table(['a'], ['one | two'])],
  ['![a **bold** `cat`](https://a.example/c.png)', link('https://a.example/c.png', 'a bold cat')],
  // Pictures.
  [
    '![a *cat*](https://api.example/files/a-1.png)',
    '<img src="https://api.example/files/a-1.png" alt="a cat">',
  ],
  ['![x](https://api.example/auth/sign-out)', link('https://api.example/auth/sign-out', 'x')],
  ['![x](https://api.example/files/../auth/x)', link('https://api.example/files/../auth/x', 'x')],
  // Directions and names.
  ['زبان C++ و C# با .NET', 'زبان <span>C++</span> و <span>C#</span> با <span>.NET</span>'],
  ['- [x] Buy **milk**', '<ul><li><input aria-label="Buy milk">Buy <strong>milk</strong></li></ul>'],
]

const readAtOnce = (text: string) => createAnswerReader().read(text, true)

function draw(blocks: AnswerBlock[]): string {
  const drawBlock = (block: AnswerBlock) => {
    const wrapper = mount(() => h('div', h(DrawnBlock, { block, isDark: false, plainCode: false })))
    return wrapper.element.innerHTML
  }
  return blocks
    .map(drawBlock)
    .join(' ¶ ')
    .replace(/ (dir|lang|class|translate|target|rel|type|loading|disabled|checked)="[^"]*"/g, '')
    .replace(/<\/?p>/g, '')
    .replace(/href="([^"]*)"/g, '$1')
}

test.each(TEXTS)('%j, at once and streamed', (text, drawn) => {
  expect(draw(readAtOnce(text))).toBe(drawn)

  const reader = createAnswerReader()
  const final = visibleText(readAtOnce(text))
  for (let end = 1; end <= text.length; end++) {
    const shown = visibleText(reader.read(text.slice(0, end), false))
    expect(final.slice(0, shown.length), `after ${JSON.stringify(text.slice(0, end))}`).toBe(shown)
  }
  expect(draw(reader.read(text, true))).toBe(drawn)
})

test('a link finds its definition inside a list when the stream ends', () => {
  const text = 'See [this][1].\n\nMore.\n\n- Sources\n- [1]: https://a.example'
  const reader = createAnswerReader()
  reader.read(text, false)
  expect(draw(reader.read(text, true))).toContain(`See ${link('https://a.example', 'this')}.`)
})

test.each([
  ['stars', `${'*'.repeat(10_000)}deep${'*'.repeat(10_000)}`],
  ['quotes', `${'> '.repeat(5000)}deep`],
  ['lists', `${'- '.repeat(5000)}deep`],
  ['pictures', `${'!['.repeat(3000)}deep${'](x)'.repeat(3000)}`],
])('thousands of nested %s end at 50 levels and keep their text', (_name, text) => {
  const drawn = draw(readAtOnce(`Before\n\n${text}\n\nAfter`))
  expect(drawn).toMatch(/^Before ¶ .*deep.* ¶ After$/s)
  expect(drawn.split('</').length - 1).toBeLessThanOrEqual(50)
})

test.each([
  ['- How are you?\n- React چیست؟ و چرا', 'rtl'],
  ['- How are you?\n- Could you help me, please?', 'ltr'],
])('in a Persian answer %j stands on one side: %s', (text, side) => {
  const [block] = readAtOnce(text)
  const look = { isDark: false, plainCode: false, direction: 'rtl' as const }
  const { element } = mount(() => h('div', h(DrawnBlock, { block: block!, ...look })))
  expect(element.querySelector('ul')!.getAttribute('dir')).toBe(side)
  expect(element.querySelectorAll('li[dir]')).toHaveLength(0)
})

test('lines in two languages stand on one side, each in its own direction', () => {
  const [block] = readAtOnce('**A:** Where is the gate?\nگیت کجاست؟\nIt is over there.')
  const look = { isDark: false, plainCode: false, direction: 'rtl' as const }
  const { element } = mount(() => h('div', h(DrawnBlock, { block: block!, ...look })))
  expect(element.querySelector('p')!.dir).toBe('rtl')
  const isolated = [...element.querySelectorAll('bdi')]
  expect(isolated.map(({ textContent }) => textContent)).toEqual([
    'A: Where is the gate?',
    'It is over there.',
  ])
})

test.each([
  ['Good m', 'rtl'],
  ['Good morning t', 'ltr'],
])('in a Persian answer the growing paragraph %j stands on one side: %s', (text, side) => {
  const [block] = readAtOnce(text)
  const look = { isDark: false, plainCode: false, isGrowing: true, direction: 'rtl' as const }
  const { element } = mount(() => h('div', h(DrawnBlock, { block: block!, ...look })))
  expect(element.querySelector('p')!.dir).toBe(side)
})

test('a block that fails shows its source, and its neighbours stand', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const blocks = readAtOnce('*Before*\n\n```mermaid\npie\n```\n\n*After*')
  const wrapper = mount(() =>
    h(
      'div',
      blocks.map((block) => h(DrawnBlock, { block, isDark: false, plainCode: false })),
    ),
  )
  await wrapper.vm.$nextTick()
  expect(wrapper.findAll('p').map((paragraph) => paragraph.text())).toEqual([
    'Before',
    '```mermaid\npie\n```',
    'After',
  ])
  warn.mockRestore()
})
