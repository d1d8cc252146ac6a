/*
 * Makes chat messages out of a few fixed texts, so that a transcript can be shown without a
 * server. `madeUpMessage` computes a message from its number alone, apart from its time and
 * language, so any page of a long history can be built on its own and still fit its neighbours.
 * `messagesOfEveryKind` takes one question and one answer from it and overlays the fields that
 * give each special look.
 */
import type { ChatMessage } from '@/server-state/messages/chatMessage'

/**
 * Both lists have five entries, and the index formulas below take the remainder by the list's
 * length, so entries can be added. Doing so changes which text each number gets, and a length
 * divisible by 3 would make those steps skip some texts.
 */
const ENGLISH = [
  'Some rows are doubled. How do I clean this and find our best day?',
  'Drop the copies before you add anything up, then group by weekday and compare averages, not totals.',
  'A short one.',
  '## Clean first, then compare\n\n- **Drop the copies** before you add anything up.\n- **Group by weekday**, not by date.\n- **Compare averages**, not totals.\n\n```python\ndf = pd.read_csv("sales-march.csv")\ndf = df.drop_duplicates()\ndf.groupby("day")["total"].mean()\n```\n\n| Day | Orders |\n| --- | --- |\n| Friday | 212 |\n| Saturday | 187 |\n',
  'Now draw it as a chart, please, and tell me which weeks were unusual and why you think so.',
]
const PERSIAN = [
  'این فایل ردیف تکراری دارد. چطور تمیزش کنم و بهترین روزمان را پیدا کنم؟',
  'پیش از جمع زدن، تکراری‌ها را بردارید؛ بعد فروش را بر اساس روز هفته دسته کنید و میانگین‌ها را بسنجید، نه جمع‌ها را.',
  'کوتاه.',
  '## اول تمیز کنید، بعد بسنجید\n\n- پیش از جمع زدن، **تکراری‌ها را بردارید**.\n- فروش را بر اساس **روز هفته** دسته کنید.\n\n```python\ndf = df.drop_duplicates()\n```\n',
  'حالا همین را روی نمودار بکش و بگو کدام هفته‌ها غیرعادی بوده‌اند.',
]

/**
 * The user id on most questions. A page that should show these as the reader's own has to use the
 * same id.
 */
export const VIEWER = 'sara'
const MINUTE_MS = 60_000

/** Message `number` of a long talk; the same number is always the same message. */
export function madeUpMessage(number: number, total: number, locale: string): ChatMessage {
  // Every locale other than `fa` gets the English texts.
  const texts = locale === 'fa' ? PERSIAN : ENGLISH
  // Even numbers are questions and odd ones answers, so answer `number` can point to `number - 1`
  // as the message it replies to.
  const isAnswer = number % 2 === 1
  // Lengths vary a lot, but don't repeat with the page size.
  const size = ((number * 7919) % 13) + 1
  // An answer joins 1 to 13 texts. Number 1 has 7919 % 13 + 1 = 3 of them, at indexes 1, 4 and 2.
  // A question is a single text and ignores the size: number 2 takes index 6 % 5 = 1.
  const content = isAnswer
    ? Array.from({ length: size }, (_, i) => texts[(number + i * 3) % texts.length]).join('\n\n')
    : texts[(number * 3) % texts.length]!
  // Messages lie 47 minutes apart and count back from now. With a total of 100, number 98 is dated
  // 94 minutes ago; a higher number is always the newer message.
  const createdAt = new Date(Date.now() - (total - number) * 47 * MINUTE_MS).toISOString()
  const common = {
    id: `m${number}`,
    conversationId: 'playground',
    status: 'COMPLETED' as const,
    content,
    contentParts: [{ type: 'text' as const, text: content }],
    tokenCount: null,
    createdAt,
    updatedAt: createdAt,
  }
  // Only even numbers reach the second branch, so the remainder by 12 gives every sixth question
  // to the other user and the rest to the viewer.
  return isAnswer
    ? { ...common, role: 'ASSISTANT', modelName: 'meridian-4', replyTo: `m${number - 1}` }
    : {
        ...common,
        role: 'USER',
        userId: number % 12 === 0 ? 'navid' : VIEWER,
        userName: number % 12 === 0 ? 'Navid' : 'Sara',
        askFrom: 'meridian-4',
      }
}

/** One message of every look: comments, reactions, files, a long text, failures. */
export function messagesOfEveryKind(locale: string): ChatMessage[] {
  // Number 2 is a question by the viewer, as it is even and not divisible by 12; the cast tells
  // the compiler so. The total of 0 puts its time after now, but `createdAt` is replaced at the
  // end.
  const own = madeUpMessage(2, 0, locale) as Extract<ChatMessage, { role: 'USER' }>
  const answer = madeUpMessage(1, 0, locale)
  const createdAt = new Date().toISOString()
  // An inline picture needs no request. The colour's `#` is written as `%23`, because a bare one
  // would start the fragment and cut the image off.
  const picture =
    'data:image/svg+xml,%3Csvg xmlns="http://www.w3.org/2000/svg" width="320" height="200"%3E%3Crect width="320" height="200" fill="%235c66ff"/%3E%3C/svg%3E'
  // The time is missing here and is added where the reaction is used.
  const reaction = { emoji: '🎉', reactorType: 'MODEL', reactorId: 'meridian-4', reactorName: 'Meridian 4' }
  // Later fields override the base message, so each entry names only what sets it apart. Clearing
  // `askFrom` leaves a message that isn't put to a model, and the second author appears twice in a
  // row.
  const kinds: Partial<ChatMessage>[] = [
    { ...own, askFrom: null },
    { ...own, askFrom: null, userId: 'navid', userName: 'Navid' },
    { ...own, askFrom: null, userId: 'navid', userName: 'Navid' },
    { ...own, reactions: [{ ...reaction, reactedAt: createdAt }] },
    {
      ...own,
      contentParts: [
        { type: 'image', image: picture, mediaType: 'image/svg+xml', filename: 'chart.svg' },
        {
          type: 'file',
          data: 'https://files.example/sales-march.csv',
          mediaType: 'text/csv',
          filename: 'sales-march.csv',
        },
      ],
    },
    { ...own, content: own.content.repeat(40) },
    { ...own, status: 'FAILED', sendFailure: { kind: 'unknown', code: 'network', message: '' } },
    { ...answer, status: 'FAILED', streamError: { httpStatus: 503, message: 'MODEL_NOT_AVAILABLE' } },
  ]
  // The copies share the id of their base message, so each gets its own, from `kind-0` to
  // `kind-7`. One common time keeps them together, and the array order is the order to show.
  return kinds.map((message, index) => ({ ...message, id: `kind-${index}`, createdAt }) as ChatMessage)
}
