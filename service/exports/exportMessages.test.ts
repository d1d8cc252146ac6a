import { expect, it } from 'vitest'
import type { Message } from '../../api/records'
import { exportMessages } from './exportMessages'

const ANSWER = `## تابع

\`\`\`python
print(2**10)  # squares
\`\`\`

| نام | $x^2$ |
| --- | --- |
| یک | ۱ |`

const shared = {
  conversationId: 'c',
  status: 'COMPLETED',
  tokenCount: null,
  createdAt: '',
  updatedAt: '',
} as const
const plan = { type: 'file', data: 'https://files.example/plan.pdf', filename: 'plan\u202efdp.exe' } as const
const MESSAGES: Message[] = [
  {
    ...shared,
    id: 'q',
    role: 'USER',
    userId: 'mina',
    userName: 'Mina',
    askFrom: 'AUTO',
    content: 'What is 2**10? <b>',
    contentParts: [plan],
  },
  {
    ...shared,
    id: 'a',
    role: 'ASSISTANT',
    modelName: 'AUTO',
    replyTo: 'q',
    content: ANSWER,
    contentParts: [],
  },
]

it('loads no outside picture when the file is opened, and follows no unsafe link', async () => {
  const content =
    '![a <cat>](https://evil.example/pixel.png) [press](javascript:alert(1)) $\\href{javascript:alert(1)}{x}$'
  const answer = { ...MESSAGES[1]!, content }
  const html = await (await exportMessages('html', 'Title', [answer], 'en')).text()
  expect(html).toMatch(/<a href="https:\/\/evil\.example\/pixel\.png"[^>]*>a &lt;cat&gt;<\/a>/)
  expect(html).not.toMatch(/src="http|href="javascript:/)
})

it('keeps titles, names and open blocks from changing the rest of a Markdown file', async () => {
  const question = { ...MESSAGES[0]!, userName: 'Mina\n\n# Omid', content: 'Why?\t\nHere:\n```js\nlet x\ny' }
  const messages = [question, { ...question, content: '<!-- x' }]
  const markdown = await exportMessages('markdown', '![p](https://evil.example/p.png)', messages, 'en')
  const [title, message, comment] = (await markdown.text()).split('\n\n---\n\n')
  expect(title).toBe('# !\\[p\\](https://evil.example/p.png)')
  expect(message).toMatch(/^\*\*Mina \\# Omid\*\*\n\nWhy\? {2}\nHere: {2}\n```js\nlet x\ny\n```\n\n- \[/)
  expect(comment).toContain('\n\\<!-- x')
})

it('leads the footnotes of each answer in a Markdown file to their own notes', async () => {
  const answer = { ...MESSAGES[1]!, content: 'A[^1], `[^a]`\n\n[^1]: Its source' }
  const markdown = await (await exportMessages('markdown', 'Title', [answer, answer], 'en')).text()
  expect(markdown).toContain('A[^1], `[^a]`\n\n[^1]: Its source')
  expect(markdown).toContain('A[^1-1], `[^a]`\n\n[^1-1]: Its source')
})

it('writes a Persian conversation with the names and sides that it has on the screen', async () => {
  const question = { ...MESSAGES[0]!, content: 'React چیست\nVue چیست' }
  const content =
    'سلام دنیا **Hi!** a@example.com\n\n- How are you?\n- Thank you!\n\n| نام |\n| :-- |\n| Thank you! |\n\n    {"نام": 30} # عدد (12) است'
  const html = await (
    await exportMessages('html', 'کارت 6037 9911', [question, { ...MESSAGES[1]!, content }], 'fa')
  ).text()
  for (const part of [
    '<h1 dir="rtl">کارت <span class="ltr-run" dir="ltr">6037 9911</span></h1>',
    'چیست</span><br>',
    '<article dir="rtl" lang="fa"><h2><bdi dir="ltr">Mina</bdi>',
    '<bdi dir="rtl">خودکار متعادل</bdi>',
    'دنیا <strong dir="ltr">Hi!</strong> <a href="mailto:a@example.com" target="_blank" rel="noopener noreferrer" dir="ltr">',
    '<ul dir="ltr">\n<li>How are you?</li>',
    '<td style="text-align:start"><bdi dir="ltr">Thank you!</bdi></td>',
    '<code>{&quot;<span dir="rtl">نام</span>&quot;: 30} # <span dir="rtl">عدد (12) است</span>',
  ]) {
    expect(html).toContain(part)
  }
})

it.each([
  ['markdown', ['**Mina**', '- [plan-fdp.exe](<https://files.example/plan.pdf>)', ANSWER]],
  ['csv', ['"What is 2**10? <b>","plan-fdp.exe https://files.example/plan.pdf"']],
  ['json', ['"name": "plan-fdp.exe"', '"url": "https://files.example/plan.pdf"']],
  ['pdf', ['%PDF-', '/URI (https://files.example/plan.pdf)']],
  [
    'html',
    [
      '<article dir="ltr"><h2><bdi dir="ltr">Mina</bdi></h2><p class="question">What is 2**10? &lt;b&gt;</p>',
      '<a href="https://files.example/plan.pdf"',
      '<article dir="rtl" lang="fa">',
      'print(2**10)  # squares\n</code></pre>',
      '<table dir="rtl">',
      'alt="x^2"',
    ],
  ],
])('writes texts, code and files into %s', async (format, parts) => {
  const text = await (await exportMessages(format, 'Title', MESSAGES, 'en')).text()
  for (const part of parts) expect(text).toContain(part)
})

it('names a Council and a research run, with the members’ answers and the sources', async () => {
  const source = {
    type: 'agentic-research-source',
    query: 'tea',
    snippet: '',
    url: 'https://a.example',
  } as const
  const answers: Message[] = [
    {
      ...MESSAGES[1]!,
      role: 'ASSISTANT',
      replyTo: 'q',
      modelName: 'council:balanced-discussion',
      content: 'Tea.',
      contentParts: [
        { type: 'council-response', modelName: 'alder-4', label: 'Answer A', text: 'Coffee.' },
        { type: 'text', text: 'Tea.' },
      ],
    },
    {
      ...MESSAGES[1]!,
      role: 'ASSISTANT',
      replyTo: 'q',
      modelName: 'agentic-research',
      content: 'Report.',
      contentParts: [
        { ...source, title: 'On [tea]' },
        { ...source, title: 'On [tea]' },
        { ...source, title: 'Press', url: 'javascript:alert(1)' },
      ],
    },
  ]
  expect(await (await exportMessages('markdown', 'Tea', answers, 'en')).text()).toBe(`# Tea

---

**Council · Balanced discussion**

## Answers

### Alder 4

Coffee.

## Verdict

Tea.

---

**Agentic Research**

Report.

## Sources

- [On \\[tea\\]](<https://a.example>)
`)
})
