/*
 * Holds the English wording of the sample answers, typed against the Persian texts, so a required
 * key that is missing here fails the type check. Fixed texts are plain strings; those that need a
 * name, a limit or the question are functions that the caller fills in. `listWords` is a real
 * import and runs when this module loads, while the Persian `texts` are imported as a type and
 * leave nothing at run time. Several texts are Markdown with code fences, formulas or a diagram,
 * so their line breaks are part of the content.
 */
import { listWords, type texts as persian } from './fa'

/**
 * The keys are the words that an asker can put in a question, the values say what each one brings,
 * and `plain` prints the finished list. Some lines promise what the texts below hold: `search`
 * speaks of ten sources and `sources` has ten entries, so a change to one needs a change to the
 * other.
 */
export const wordList = listWords({
  think: 'reasoning in several steps',
  search: 'a web search with ten sources',
  recall: 'looks something up in the Brain',
  remember: 'saves to the Brain',
  forget: 'deletes from the Brain',
  react: 'reacts to your message',
  code: 'code',
  math: 'mathematics',
  diagram: 'a diagram',
  image: 'makes a picture',
  file: 'makes a file',
  long: 'a long answer',
  toolfail: 'a tool that fails',
  error: 'an answer that breaks off',
  slow: 'a minute of slow writing',
  hang: 'never ends until you stop it',
  reject: 'a question that is refused',
  lost: 'a question that gets lost',
  compact: 'compacts the conversation',
})

/**
 * In the template literals a backtick or backslash has to be escaped to reach the reader: \\pi in
 * the source comes out as \pi, while a single backslash there would vanish and leave pi.
 * `afterThinking` tells the reader of three steps, which is the length of `thoughts`, so these two
 * also change together.
 */
export const texts: typeof persian = {
  // The quote is put between the quotation marks as it comes, so any shortening has to happen
  // before the call.
  plainThought: (quote) =>
    `The question is: "${quote}". This service has no model that could think about it, so the useful thing is to say plainly what arrived and what else can be tried.`,
  // Without a nickname the greeting disappears together with its trailing space, so the answer
  // starts directly with its first sentence. Effort and Brain name fall back when they are
  // undefined, the files when their list is empty: a.pdf and b.csv are shown as "a.pdf, b.csv", an
  // empty list as "none". `wordList` was built when the module loaded and is the same in each
  // answer.
  plain: ({
    quote,
    modelName,
    effort,
    files,
    brainName,
    nickname,
  }) => `${nickname ? `Hello, ${nickname}. ` : ''}This is a sample answer, written in advance; no model made it. You asked: "${quote}"

This came with your question:

- **Model:** ${modelName}
- **Effort:** ${effort ?? 'not set'}
- **Files:** ${files.length ? files.join(', ') : 'none'}
- **Brain:** ${brainName ?? 'none'}

To see other answers, put one of these words anywhere in a question:

${wordList}`,

  thoughts: [
    'First, what is certain and what is not. The problem has three parts that depend on each other, so the order matters.',
    'Part one is easy. Part two can be done in two ways, and the shorter one has a hidden assumption. Checking that assumption… it does not hold. The second way, then.',
    'Now a small example to test the result. If I halve the number, the answer should halve too; and it does. Good.',
  ],
  afterThinking:
    'This sample answer is only here to show reasoning: I went through three steps before writing. They are not stored with the answer; until the page is loaded again, the row above it holds them.',

  beforeSearch: 'This needs something recent; I will look it up.',
  searchQuery: 'best season for walking in ancient forests',
  sources: [
    { title: 'A walker’s guide to ancient forests', url: 'https://travel.example/ancient-forests' },
    { title: 'Autumn mist: routes and advice', url: 'https://hills.example/autumn-mist' },
    { title: 'Mountain weather, month by month', url: 'https://climate.example/mountains' },
    { title: 'Walking safely in the rain', url: 'https://outdoor.example/rain-walks' },
    { title: 'Questions visitors ask', url: 'https://park.example/faq' },
    { title: 'Places to stay near the woods', url: 'https://stay.example/woodland' },
    { title: 'Why old forests are different', url: 'https://nature.example/old-forests' },
    { title: 'A map of marked trails', url: 'https://maps.example/trails' },
    { title: 'A week among the beeches', url: 'https://blog.example/beech-week' },
    { title: 'Rules in protected areas', url: 'https://parks.example/rules' },
  ],
  afterSearch: `The sources of this sample answer are invented, but a real one looks just like this:

**October** for the colours, **May** for fresh green and mild days. Take something waterproof in both, and be back before dark.`,

  noBrain:
    'This word works with a Brain, and none is linked to this conversation yet. Link one below the text field and ask again.',
  commonWords: 'meeting customer decision price version',
  // The colon leaves the sentence open, so what was found has to follow it.
  recalled: (brain) => `I found this in "${brain}":`,
  // The counterpart for an empty result, a full sentence that needs nothing after it.
  nothingRecalled: (brain) => `Nothing in "${brain}" fits this question.`,
  memory: 'Tuesday meetings now start at ten',
  // Announces the link to the closest memory as still to come, so the text suits a moment when the
  // saving is done and the linking is not.
  remembered: (brain) => `Saved to "${brain}". In a moment it will be linked to the closest memory as well.`,
  // The limit is grouped in the English way whatever the machine's locale is: 2000 becomes 2,000.
  // The text says that nothing was saved, so it fits a refusal of the whole memory, not one that
  // was cut to size.
  tooLongToRemember: (limit) =>
    `I saved nothing: a memory holds up to ${limit.toLocaleString('en')} characters, and this is longer. Tell me which part matters.`,
  // Speaks of memories saved from a conversation, so it can be true of a Brain that is not empty.
  nothingToForget: (brain) => `There is nothing in "${brain}" that was saved from a conversation.`,
  notAllowedToForget: 'I deleted nothing: only managers of this workspace can delete its memories.',
  // Takes the title of the memory, while the functions above take the Brain's name.
  forgotten: (title) => `I have forgotten "${title}".`,
  reacted: 'I reacted to your message. 🎉',

  code: `A function that removes duplicates and keeps the order:

\`\`\`ts
/** Keeps the first of each. */
export function unique<T>(items: T[], keyOf: (item: T) => unknown = (item) => item): T[] {
  const seen = new Set<unknown>()
  return items.filter((item) => {
    const key = keyOf(item)
    if (seen.has(key)) return false
    seen.add(key)
    return true
  })
}
\`\`\`

And on the command line:

\`\`\`bash
node -e "console.log([...new Set([3, 1, 3, 2])])"
\`\`\``,
  math: `The area under the bell curve is exactly $\\sqrt{\\pi}$:

$$\\int_{-\\infty}^{\\infty} e^{-x^2}\\,dx = \\sqrt{\\pi}$$

The beautiful way to see it is to square it and change to polar coordinates, where $x^2 + y^2$ becomes $r^2$.`,
  diagram: `How a question becomes an answer:

\`\`\`mermaid
flowchart LR
  A[Question] --> B{Needs a tool?}
  B -- yes --> C[Search]
  B -- no --> D[Write the answer]
  C --> D
\`\`\``,

  beforePicture: 'A few hills, an evening sky and a quiet sun.',
  picture: 'A few lines of mathematics drew this sample picture, not a model.',
  pictureName: 'evening hills.png',
  file: 'Here is a sample table. Any spreadsheet opens it:',
  table: 'city,sales,growth\nLisbon,412,8%\nOslo,187,14%\nKyoto,156,3%\nQuito,98,21%\n',
  tableName: 'sales by city.csv',

  longOpening: `## A long answer

This sample text is long so that you can see scrolling, the index beside the page and the speed of writing. Every section holds something different: code, mathematics, a diagram and a table.`,
  longClosing: `## Table

| Method | Time | Memory | When |
| --- | --- | --- | --- |
| Plain scan | $O(n)$ | little | short lists |
| Hash table | $O(1)$ | much | many look-ups |
| Tree | $O(\\log n)$ | some | when order matters |

## In short

1. Measure first.
2. Take the simplest way that is good enough.
3. When it no longer is, measure again.

> Optimising before measuring is guessing out loud.`,

  toolError: 'The search did not answer (sample)',
  afterToolError: 'The search tool failed, which is intended in this sample. I can go on without it.',
  beforeError: 'This sample answer breaks off with an error after a few words.',
  slow: 'This sample answer takes a minute. Meanwhile you can reload the page, go to another conversation, or stop it. Whatever has been written by then stays. The writing goes on, slowly and without haste, like rain that has nowhere else to be. There is still a little left. And now it is done.',
  hang: 'This sample answer does not end until you stop it…',
  summary:
    'Earlier in this conversation sample questions and answers went back and forth. (This summary was written in advance.)',
  compacted:
    'The messages before this question were compacted, and a sample summary took their place. You can open and edit it just above.',
  nothingToCompact: 'There is nothing before this question to compact. Try again after a message or two.',
}
