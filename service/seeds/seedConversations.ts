import type { ContentPart } from '../../api/content'
import { previewOf } from '../../api/messagePreview'
import type { Asset, Message, Reaction } from '../../api/records'
import { wordList as englishWords } from '../answers/texts/en'
import { wordList as persianWords } from '../answers/texts/fa'
import { addConversation } from '../conversations'
import { addMessage } from '../messages'
import type { ServiceUser } from '../route'
import type { Store } from '../store'
import { daysAgo } from './daysAgo'
import { readChats, readText, type SampleChat } from './readChats'
import { catalogue } from './sampleModels'

const FOLDERS = [
  {
    name: 'آشپزخانه',
    iconName: 'icon-[solar--heart-bold]',
    iconColor: '#F97316',
    titles: /نان|قورمه|سالاد|چای ایرانی|قابلمه|غذایی|قهوه‌ساز|sourdough|Vegetarian/,
  },
  {
    name: 'کد',
    iconName: 'icon-[solar--code-bold]',
    iconColor: '#3B82F6',
    titles:
      /Vue|CORS|جاوااسکریپت|پایتون|ماژول|کوئری|آزمون برای|ایمیل‌ها|الگوریتم|TypeScript|Regex|SQL|Center a div|merge conflict|Unit tests|Debounce/,
  },
  {
    name: 'سفر',
    iconName: 'icon-[solar--planet-2-bold]',
    iconColor: '#22C55E',
    titles: /سفر|اصفهان|قمصر|توچال|Lisbon|trains/,
  },
]

interface Cast {
  workspaceId: string
  mina: ServiceUser
  omid: ServiceUser
  sara: ServiceUser
  files: Asset[]
  brainId: string
}

interface Placed {
  workspaceId: string | null
  parentId?: string
  ownerId: string
  days: number
  pinned?: boolean
  modelName?: string
  brainId?: string
}

export function seedConversations(store: Store, cast: Cast) {
  const { workspaceId, mina } = cast
  const folders = FOLDERS.map(({ titles, ...folder }) => {
    const id = crypto.randomUUID()
    const at = daysAgo(500)
    store.insert('folders', { id, workspaceId, ...folder, createdAt: at, updatedAt: at })
    return { id, titles }
  })
  const home = { workspaceId, ownerId: mina.uid }

  const persian = readChats('fa')
  const english = readChats('en')
  const chats = persian.flatMap((chat, index) => [chat, ...(index % 2 ? english.splice(0, 1) : [])])
  const models = catalogue.filter((model) => !model.outage).map((model) => model.name)
  for (const [index, chat] of chats.entries()) {
    addChat(store, chat, {
      ...home,
      parentId: folders.find((folder) => folder.titles.test(chat.title))?.id,
      // Many lately, fewer and fewer back to two years ago.
      days: 0.08 + 728 * (index / chats.length) ** 2.4,
      pinned: index === 5 || index === 96,
      modelName: index % 3 ? 'AUTO' : models[(index / 3) % models.length],
    })
  }

  const [garden, poster, newsletter] = readChats('special') as [SampleChat, SampleChat, SampleChat]
  addWelcome(store, { ...home, days: 0.01, pinned: true })
  addCompacted(store, garden, { ...home, days: 4 })
  addPoster(store, poster, { ...home, days: 1.2 }, cast.files)
  addNewsletter(store, newsletter, { ...home, days: 0.4, brainId: cast.brainId }, cast)
  addWordPractice(store, { ...home, days: 2.5, modelName: 'birch-2.5' })
}

/** The lessons on folders, search and inviting need a workspace with some chats, no folder and one member. */
export function seedLooseConversations(store: Store, place: Pick<Placed, 'workspaceId' | 'ownerId'>) {
  for (const [index, chat] of readChats('fa').slice(-9).entries()) {
    addChat(store, chat, { ...place, days: 0.5 + index * 2 })
  }
}

export function seedTeamConversations(
  store: Store,
  { workspaceId, authors }: { workspaceId: string; authors: ServiceUser[] },
) {
  for (const [index, chat] of readChats('team').entries()) {
    const ownerId = authors[index % authors.length]!.uid
    addChat(store, chat, { workspaceId, ownerId, days: 0.3 + index ** 1.8, modelName: 'alder-4' })
  }
}

export interface SampleMessage {
  role: Message['role']
  content: string
  userId?: string
  /** A comment to the other members asks no model. */
  isComment?: boolean
  files?: ContentPart[]
  /** What an answer shows before its text. */
  work?: ContentPart[]
  reactions?: Reaction[]
}

function addChat(store: Store, { title, turns }: SampleChat, place: Placed) {
  const messages = turns.flatMap(({ question, answer }): SampleMessage[] => [
    { role: 'USER', content: question },
    { role: 'ASSISTANT', content: answer },
  ])
  return addMessages(store, title, messages, place)
}

export function addMessages(
  store: Store,
  title: string,
  messages: SampleMessage[],
  { days, pinned, parentId, modelName = 'AUTO', ...place }: Placed,
) {
  const end = Date.parse(daysAgo(days))
  const timeOf = (index: number) => new Date(end - (messages.length - 1 - index) * 75_000).toISOString()
  const last = messages.at(-1)!
  const updatedAt = timeOf(messages.length - 1)
  const conversation = addConversation(store, {
    ...place,
    title,
    parentId: parentId ?? place.workspaceId!,
    isPinned: Number(pinned ?? false),
    pinnedAt: pinned ? updatedAt : null,
    createdAt: timeOf(0),
    updatedAt,
    lastMessage: JSON.stringify({
      userId: last.role === 'USER' ? (last.userId ?? place.ownerId) : null,
      role: last.role,
      content: previewOf(last.content),
      updatedAt,
    }),
  })
  let replyTo: string | null = null
  return {
    conversationId: conversation.id,
    messages: messages.map(
      ({ role, content, userId, isComment, files = [], work = [], reactions }, index): Message => {
        const shared = { conversationId: conversation.id, content, reactions, createdAt: timeOf(index) }
        if (role === 'USER') {
          const askFrom = isComment ? null : modelName
          const author = userId ?? place.ownerId
          const message = addMessage(store, { ...shared, role, userId: author, askFrom, contentParts: files })
          if (!isComment) replyTo = message.id
          return message
        }
        const contentParts: ContentPart[] = [...work, { type: 'text', text: content }, ...files]
        const tokenCount = String(Math.ceil(content.length / 4))
        return addMessage(store, { ...shared, role, modelName, replyTo, contentParts, tokenCount })
      },
    ),
  }
}

function addWelcome(store: Store, place: Placed) {
  const title = 'از اینجا شروع کنید · Start here'
  const turns = [
    {
      question: 'اینجا چه چیزهایی را می‌شود امتحان کرد؟',
      answer: `همهٔ گفت‌وگوهای این فضا نمونه‌اند و پاسخ‌ها از پیش نوشته شده‌اند. با نوشتن یکی از این واژه‌ها در پرسشتان، پاسخ نمونهٔ دیگری می‌بینید:\n\n${persianWords}`,
    },
    {
      question: 'And in English?',
      answer: `Every conversation here is a sample, and all answers were written in advance. Put one of these words into a question to see another sample answer:\n\n${englishWords}`,
    },
  ]
  addChat(store, { title, turns }, place)
}

function addCompacted(store: Store, chat: SampleChat, place: Placed) {
  const { conversationId, messages } = addChat(store, chat, place)
  const last = messages[9]!
  const summary =
    'پشت‌بام ۴۰ متری، تحمل بار ۳۰۰ کیلو در متر مربع، آفتاب از ده تا چهار. قرار شد شش جعبهٔ یک‌متری با خاک سبک کنار دیوارها چیده شود: دو گوجه، یک فلفل، یک خیار و دو سبزی خوردن.'
  const history = { id: crypto.randomUUID(), summary, until: last.createdAt, untilMessageId: last.id }
  store.update('conversations', conversationId, { history: JSON.stringify(history) })
}

function addPoster(store: Store, { title, turns }: SampleChat, place: Placed, files: Asset[]) {
  const [first, second, third, , programme] = files
  const picture = (file: Asset): ContentPart => ({
    type: 'image',
    image: file.url,
    mediaType: file.mediaType,
    filename: file.originalFilename ?? undefined,
  })
  const table: ContentPart = {
    type: 'file',
    data: programme!.url,
    mediaType: programme!.mediaType,
    filename: programme!.originalFilename ?? undefined,
  }
  const [choice, more] = turns
  addMessages(
    store,
    title,
    [
      { role: 'USER', content: choice!.question, files: [picture(first!), picture(second!), table] },
      { role: 'ASSISTANT', content: choice!.answer },
      { role: 'USER', content: more!.question },
      { role: 'ASSISTANT', content: more!.answer, files: [picture(third!)] },
    ],
    place,
  )
}

function addNewsletter(
  store: Store,
  { title, turns }: SampleChat,
  place: Placed,
  { omid, sara, mina }: Cast,
) {
  const by = (person: ServiceUser, emoji: string): Reaction => ({
    emoji,
    reactorType: 'USER',
    reactorId: person.uid,
    reactorName: person.name,
    reactedAt: daysAgo(place.days),
  })
  const model = {
    emoji: '🎉',
    reactorType: 'MODEL',
    reactorId: 'alder-4',
    reactorName: 'alder-4',
    reactedAt: daysAgo(place.days),
  }
  const comment = (person: ServiceUser, content: string, reactions?: Reaction[]): SampleMessage => ({
    role: 'USER',
    isComment: true,
    userId: person.uid,
    content,
    reactions,
  })
  const [names, subtitle] = turns
  addMessages(
    store,
    title,
    [
      { role: 'USER', content: names!.question },
      { role: 'ASSISTANT', content: names!.answer, reactions: [by(omid, '👍'), by(sara, '❤️')] },
      comment(omid, 'من به «چای ساعت چهار» رأی می‌دهم. صمیمی است.', [by(mina, '👍')]),
      comment(sara, 'موافقم! فقط زیرعنوان هم لازم دارد.'),
      { role: 'USER', content: subtitle!.question, reactions: [model] },
      { role: 'ASSISTANT', content: subtitle!.answer },
      comment(sara, 'عالی شد. پنجشنبهٔ بعد اولین شماره را می‌فرستم.', [by(omid, '🔥')]),
    ],
    { ...place, modelName: 'alder-4' },
  )
}

/** Three hundred short questions about sixty words. */
function addWordPractice(store: Store, place: Placed) {
  const words = readText('wordPractice.txt')
    .trim()
    .split('\n')
    .map((line) => line.split(' | ') as [string, string, string, string, string])
  const turns = words.flatMap(([word, meaning, example, translation, synonym], index) => [
    { question: `معنی ${word} چیست؟`, answer: `**${word}** یعنی «${meaning}».` },
    { question: 'یک جمله با آن بساز.', answer: example },
    { question: 'ترجمه‌اش؟', answer: translation },
    {
      question: 'هم‌معنی نزدیکش؟',
      answer: `\`${synonym}\`. در بیشتر جمله‌ها می‌شود جایشان را عوض کرد، هرچند حال‌وهوایشان کمی فرق دارد.`,
    },
    {
      question: 'بریم بعدی.',
      answer: words[index + 1]
        ? `واژهٔ بعدی: **${words[index + 1]![0]}**. پیش از دیدن معنی، حدس بزنید.`
        : 'این آخرین واژهٔ این دور بود. فردا از اول مرور می‌کنیم.',
    },
  ])
  addChat(store, { title: 'تمرین شصت واژهٔ انگلیسی', turns }, place)
}
