import type { TranscriptMessage } from '@/conversation/transcript-rows/transcriptRows'
import { ASKED_MODEL } from './fixtureMessage'
import { fenced, nestedListMarkdown, wallMarkdown, wideTableMarkdown } from './generatedMarkdown'

export type Turn = Pick<TranscriptMessage, 'role' | 'content'> &
  Partial<Pick<TranscriptMessage, 'askFrom' | 'contentParts'>>

const PIXEL =
  'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mOMSfv/HwAFrQLCkLOoBAAAAABJRU5ErkJggg=='

const ask = (content: string): Turn => ({ role: 'USER', content, askFrom: ASKED_MODEL })
const answer = (...blocks: string[]): Turn => ({ role: 'ASSISTANT', content: blocks.join('\n\n') })
const diagram = (...lines: string[]) => fenced('mermaid', lines.join('\n  '))

function afterReasoning(thought: string, turn: Turn): Turn {
  return {
    ...turn,
    contentParts: [
      { type: 'reasoning', text: thought },
      { type: 'text', text: turn.content },
    ],
  }
}

export const BASE_CONVERSATION: Turn[] = [
  ask('Our query keys are string arrays scattered over forty components. Where would you start?'),
  answer(
    'Start with the keys, because everything else hangs on them. Give each domain one factory and let nothing else spell a key.',
    fenced(
      'ts',
      "export const folderKeys = {\n  all: (userId: string) => [userId, 'folders'] as const,\n  one: (userId: string, id: string) => [...folderKeys.all(userId), id] as const,\n}",
    ),
    'A key that begins with its parent makes invalidation a prefix match.',
  ),
  ask('Why put the user id first?'),
  answer(
    'So that one removal clears everything when somebody signs out. Nothing can leak into the next session.',
  ),
  ask(
    'And how should the files be laid out? We have one huge queries.ts, one huge mutations.ts, and nobody dares to touch either.',
  ),
  afterReasoning(
    'The files are split by kind, so one change touches both. Splitting by domain keeps it local.',
    answer(
      '## Split by domain, not by kind',
      '- **Keys** name what is cached.\n- **Queries** read it.\n- **Mutations** change it on the server.\n- **Cache writers** apply a known change locally.',
      'Keep these four side by side in a folder per domain. A mutation and a realtime event then call the same writer, and the two can never disagree about what a rename looks like.',
      '> If a change touches two domains, the one that owns the record exports a writer, and the other calls it.',
    ),
  ),
  ask('When do I patch the cache, and when do I refetch?'),
  answer(
    'Patch when the response tells you everything. Refetch when the server decides something that you cannot know.',
    '| Change | Do | Why |\n| --- | --- | --- |\n| Rename | patch | the new value is known |\n| Insert into a paged list | refetch | every later page shifts |\n| Delete | both | remove it now, fill the gap later |\n| Reconnect | refetch | events were missed |',
  ),
  ask('Show me an optimistic rename.'),
  answer(
    fenced(
      'ts',
      'useMutation({\n  mutationFn: api.renameFolder,\n  async onMutate({ id, name }) {\n    await client.cancelQueries({ queryKey: folderKeys.one(userId, id) })\n    return { before: writeFolderName(id, name) }\n  },\n  onError: (_error, { id }, context) => writeFolderName(id, context.before),\n})',
    ),
    'Cancel first: a read that is already on its way would put the old name back.',
    'Roll back only the field that you changed. Restoring a snapshot of the whole list also undoes whatever arrived in the meantime.',
  ),
  ask('What would you test?'),
  answer(
    '1. A refused rename restores the old name.\n2. An event that arrives twice changes nothing the second time.\n3. A response that arrives after a sign-out is dropped.',
    'The key factories need no tests of their own. The compiler covers them.',
  ),
]

export const FOLLOW_UPS = [
  'Keep it short, please.',
  'We are on strict TypeScript, if that matters.',
  'Oh, and it has to work offline too.',
  'Sorry, one more thing: two tabs may be open at once, and both write to the same records.',
]

export const COMPACTION_SUMMARY = [
  'The user is reorganising the query layer of an application whose keys are scattered over forty components.',
  'Agreed: one key factory per domain, the user id first in every key, and cache writers shared by mutations and events.',
  'Still open: how paged lists behave offline, and which tab wins when two rename the same folder.',
].join('\n\n')

export const STREAM_ANSWER_MARKDOWN = [
  '## Holding the line',
  'Text arrives in bursts, and every burst can add a line. The scroller has to hold the reader within a pixel while this row grows.',
  fenced(
    'ts',
    'const delta = measured - previous\nvirtualizer.resizeItem(index, measured)\nif (isAbove) element.scrollTop += delta',
  ),
  'At the end the view follows the answer. Anywhere above it, nothing may move, however long this row then grows below the fold.',
].join('\n\n')

export const TINY: Turn[] = [
  ask('Is five messages enough to scroll?'),
  answer('Hardly. That is what this one is for.'),
  ask('And older pages?'),
  answer('There are none, so nothing is asked for.'),
  { role: 'USER', content: 'A comment for the team: no model reads this.' },
]

export const PATHOLOGICAL: Turn[] = [
  ask('Give me every content type that can change height after the first paint.'),
  answer(
    'A diagram comes first.',
    diagram(
      'flowchart TD',
      'A[Mount] --> B[Estimate] --> C[Measure] --> D{Above the view?}',
      'D -->|yes| E[Correct] --> G[Paint]',
      'D -->|no| F[Leave] --> G',
    ),
    'It is rendered in a separate frame, so its height arrives late.',
  ),
  ask('Now the maths.'),
  answer(
    '$$\nE = \\sum_{i=1}^{n} \\left| h_i - \\left\\lceil \\frac{c_i}{w} \\right\\rceil \\ell \\right|\n$$',
    'The reader notices as soon as $E > 1$ pixel.',
  ),
  ask('A wide table, please.'),
  answer(wideTableMarkdown(40)),
  ask('And nested lists.'),
  answer(nestedListMarkdown()),
  {
    ...ask('Two pictures and a file.'),
    contentParts: [
      { type: 'image', image: PIXEL, mediaType: 'image/png' },
      { type: 'image', image: '/og.png', mediaType: 'image/png' },
      { type: 'file', data: PIXEL, mediaType: 'application/pdf', filename: 'drift-report.pdf' },
    ],
  },
  answer('The second picture declares no size, so nothing is known about it until it decodes.'),
  ask('Finish with the wall.'),
  answer(wallMarkdown(60_000)),
]

export const DIAGRAMS: Turn[] = [
  ask('What causes drift?'),
  answer(
    'Mostly late heights.',
    diagram(
      'pie showData',
      'title Causes of drift',
      '"Late heights" : 52',
      '"Older pages" : 27',
      '"Fonts" : 13',
      '"Resizing" : 8',
    ),
  ),
  ask('How did the fix land?'),
  answer(
    'On a short branch.',
    diagram(
      'gitGraph',
      'commit',
      'branch feature',
      'commit',
      'commit',
      'checkout main',
      'merge feature tag: "v1.1"',
    ),
  ),
  ask('What is the schedule?'),
  answer(
    'Two weeks in all.',
    diagram(
      'gantt',
      'dateFormat YYYY-MM-DD',
      'section Build',
      'Bridge :done, a, 2026-07-20, 3d',
      'Scroller :active, b, after a, 5d',
      'section Check',
      'Recorder :crit, after b, 4d',
    ),
  ),
  ask('Which states does the scroller have?'),
  answer(
    'It opens, then it is settled.',
    diagram(
      'stateDiagram-v2',
      '[*] --> Opening',
      'Opening --> Settled',
      'state Settled {',
      '[*] --> Pinned',
      'Pinned --> Reading',
      'Reading --> Pinned',
      '}',
    ),
  ),
  ask('How are rows modelled?'),
  answer(
    'A message row is one kind of row.',
    diagram(
      'classDiagram',
      'class Row {',
      '+key',
      '}',
      'class MessageRow {',
      '+message',
      '}',
      'Row <|-- MessageRow',
      'MessageRow --> Row : follows',
    ),
  ),
  ask('Who talks to whom when a row grows?'),
  answer(
    'The height passes through the bridge.',
    diagram(
      'sequenceDiagram',
      'Adapter->>+Bridge: measured height',
      'Bridge->>Virtualiser: resize',
      'Note over Bridge: corrects the scroll top',
      'Bridge-->>-Adapter: done',
    ),
  ),
  ask('And the whole path of an older page?'),
  answer(
    'The last two steps share a frame.',
    diagram(
      'flowchart TD',
      'A[Near the top] --> B[Fetch] --> C',
      'subgraph One frame',
      'C[Prepend] --> D[Keep the anchor]',
      'end',
    ),
  ),
]
