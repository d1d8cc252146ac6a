/*
 * Fills the store with sample Brains, their notes and the links between notes. A Brain is added
 * before its notes and the notes before their links, because each step needs the ids that the one
 * before returned. Ages are given in days and turned into timestamps relative to now, so the data
 * looks equally recent whenever it is seeded. Longer texts are read from Markdown files and cut at
 * their headings.
 */
import type { Store } from '../store'
import { daysAgo } from './daysAgo'
import { readText, sectionsOf } from './readChats'

/**
 * Spread straight into the brains row, so its keys double as column names.
 */
interface Owner {
  workspaceId: string
  createdBy: string
}

interface SampleBrain {
  name: string
  description?: string
  digest?: string
  age: number
}

/** Notes of a small bakery, of many customers, and an empty one. */
export function seedBrains(store: Store, owner: Owner) {
  const bakery = addBrain(store, owner, {
    name: 'نانوایی سپیدار',
    description: 'هر چه دربارهٔ مشتری‌ها، محصول و روند کار یاد گرفته‌ایم',
    digest:
      'یادداشت‌های یک نانوایی محلی: مشتری‌های ثابت، دستورها، قیمت‌ها و ابزار کار. کافه‌ها صبح زود سفارش می‌دهند و به موقع رسیدن برایشان از قیمت مهم‌تر است. امسال دستور کروسان و هزینهٔ حمل عوض شد و جعبهٔ کاغذی جای پلاستیک را گرفت.',
    age: 210,
  })
  const interviews = addBrain(store, owner, {
    name: 'گفت‌وگو با مشتری‌ها',
    description: 'یادداشت‌های کوتاه از سی گفت‌وگو',
    digest: 'سی مشتری دربارهٔ پانزده موضوع.',
    age: 150,
  })
  const empty = addBrain(store, owner, { name: 'Travel ideas', age: 3 })

  seedBakeryNotes(store, bakery)
  seedInterviews(store, interviews)
  return { bakery, interviews, empty }
}

/** An English Brain whose notes hang on the first few. */
export function seedTeamBrain(store: Store, owner: Owner) {
  const brainId = addBrain(store, owner, {
    name: 'Engineering handbook',
    description: 'How we build and ship the ordering app',
    age: 90,
  })
  // The first note is 80 days old and each next one seven days younger. Twelve sections fit: index
  // 11 gives 3 days, while index 12 would be dated in the future.
  const ids = sectionsOf(readText('teamNotes.md'), '# ').map(({ title, body }, index) =>
    addNote(store, brainId, title, body, 80 - index * 7),
  )
  // Builds a tree with up to three children per note: 1 to 3 link to note 0, and 4 to 6 to note 1.
  // Note 0 has no parent, so the loop starts at 1.
  for (let index = 1; index < ids.length; index++)
    addLink(store, ids[index]!, ids[Math.floor((index - 1) / 3)]!)
}

/** One empty Brain per client, enough of them to fill more than a page. */
export function seedClientBrains(store: Store, owner: Owner, count: number) {
  for (let number = 1; number <= count; number++) {
    addBrain(store, owner, { name: `Client ${String(number).padStart(3, '0')}`, age: 220 + number })
  }
}

/** Years of notes, each about one of many topics and some about two. */
export function seedArchive(store: Store, owner: Owner, notes: number) {
  const brainId = addBrain(store, owner, { name: 'Archive', age: 3000 })
  // The first notes serve as the topics, one for every 30 notes, rounded up: 100 notes give 4.
  const topics = Math.ceil(notes / 30)
  const ids = Array.from({ length: notes }, (_, index) =>
    addNote(store, brainId, `Note ${index + 1}`, 'A note of earlier years.', 3000 - index),
  )
  for (const [index, id] of ids.entries()) {
    if (index >= topics) addLink(store, id, ids[index % topics]!)
    // With 100 notes and 4 topics, index 11 links to 11 % 4 = 3 above and, being odd, also to 77 %
    // 4 = 1.
    if (index >= topics && index % 2) addLink(store, id, ids[(index * 7) % topics]!)
  }
  return brainId
}

/** The bakery's newest notes were saved from the conversation that uses its Brain. */
export function seedNoteSources(store: Store, brainId: string) {
  // Run it once the conversation is stored: without a match the subquery yields NULL, and the
  // notes get that. Comparing createdAt as text works because ISO timestamps of equal length sort
  // by time.
  store.run(
    `UPDATE brain_entries SET conversationId = (SELECT id FROM conversations WHERE brainId = ?)
     WHERE brainId = ? AND createdAt > ?`,
    brainId,
    brainId,
    daysAgo(30),
  )
}

/**
 * Takes age out of the sample, since the remaining keys are written as columns.
 */
function addBrain(store: Store, owner: Owner, { age, ...texts }: SampleBrain) {
  const id = crypto.randomUUID()
  const at = daysAgo(age)
  store.insert('brains', { id, ...owner, ...texts, createdAt: at, updatedAt: at })
  return id
}

function addNote(store: Store, brainId: string, title: string, content: string, age: number, changes = {}) {
  const id = crypto.randomUUID()
  const at = daysAgo(age)
  const row = { id, brainId, title, content, enrichmentStatus: 'COMPLETED', createdAt: at, updatedAt: at }
  // Spread last, so changes can override the defaults above or add a column.
  store.insert('brain_entries', { ...row, ...changes })
  return id
}

function addLink(
  store: Store,
  source: string,
  target: string,
  type = 'RELATED',
  rationale: string | null = null,
) {
  const createdBy = type === 'SUPERSEDES' || rationale ? 'ASSISTANT' : 'USER'
  store.insert('brain_links', { id: crypto.randomUUID(), source, target, type, rationale, createdBy })
}

function seedBakeryNotes(store: Store, brainId: string) {
  const subjects = sectionsOf(readText('brainNotes.md'), '# ').map(({ title, body }) => ({
    subject: title,
    notes: sectionsOf(body, '## '),
  }))
  // Keyed by title across all subjects, so titles must be unique: a repeated one would replace the
  // earlier id, and links would go to the later note.
  const ids = new Map<string, string>()
  const unusual: Record<string, object> = {
    'دستور قدیم کروسان': { archived: 1 },
    'نشانه‌ای روی در برای نان داغ': { enrichmentStatus: 'FAILED' },
    'دستور کروسان عوض شد': { updatedAt: daysAgo(12) },
    'اشتراک هفتگی نان': { updatedAt: daysAgo(2) },
  }
  // Runs on across subjects without a reset, so the order in the file is the order of age: 200,
  // 196.8, 193.6 days. Up to 63 notes stay in the past.
  let age = 200
  for (const { notes } of subjects) {
    for (const { title, body } of notes) {
      ids.set(title, addNote(store, brainId, title, body, age, unusual[title]))
      age -= 3.2
    }
    // Links notes of the same topic.
    const group = notes.map((note) => ids.get(note.title)!)
    for (const [index, id] of group.entries()) {
      // Notes 1 and 2 link to 0, 3 and 4 to 1, 5 and 6 to 2.
      if (index > 0) addLink(store, id, group[Math.floor((index - 1) / 2)]!)
      // Makes note 1 a hub. No pair repeats, because from index 5 on the parent above is 2 or
      // higher.
      if (index > 4) addLink(store, id, group[1]!)
    }
  }
  // Titles must match the headings in brainNotes.md exactly. The ! only quiets the compiler, so an
  // unknown title would pass undefined on as an id.
  const link = (from: string, to: string, type?: string, why?: string) =>
    addLink(store, ids.get(from)!, ids.get(to)!, type, why)
  // The newer note comes first, the one it replaces second.
  link('دستور کروسان عوض شد', 'دستور قدیم کروسان', 'SUPERSEDES')
  link('هزینهٔ حمل از بهار بیشتر شد', 'ارسال رایگان برای همه', 'SUPERSEDES')
  link(
    'بسته‌بندی پلاستیکی را کنار گذاشتیم',
    'دو مشتری از بسته‌بندی پلاستیکی گله داشتند',
    'RELATED',
    'تصمیم از این گله‌ها آمد',
  )
  link('بسته‌بندی پلاستیکی را کنار گذاشتیم', 'جعبهٔ کاغذی ارزان‌تر پیدا شد', 'RELATED', 'همین جعبه جایگزین شد')
  link('کافه‌ها صبح زود سفارش می‌دهند', 'مسیر تحویل از شمال به جنوب')
  link('سفارش‌ها ساعت نه شب بسته می‌شود', 'کافه‌ها صبح زود سفارش می‌دهند')
  link(
    'نان بدون گلوتن را جدا می‌پزیم',
    'رستوران نارنج به بادام حساسیت ثبت کرده',
    'RELATED',
    'هر دو به حساسیت غذایی برمی‌گردند',
  )
  link('آرد از آسیاب سپیدان', 'لیلا مسئول تأمین‌کننده‌هاست')
  link('شیرینی نوروزی از دهم اسفند', 'آرد از آسیاب سپیدان')
  link('اشتراک هفتگی نان', 'مشتری‌ها زمان تحویل را مهم‌تر از قیمت می‌دانند')
  link('کلید انبار نزد دو نفر است', 'لیلا مسئول تأمین‌کننده‌هاست')
  link('باتری دوچرخهٔ تحویل در سرما زود تمام می‌شود', 'مسیر تحویل از شمال به جنوب')
  link('کرهٔ روستایی فقط بهار و تابستان', 'دستور کروسان عوض شد')
}

const CUSTOMERS =
  'مریم،پویا،نازنین،فرهاد،الهام،کامران،شیما،بهنام،رؤیا،سیاوش،پریسا،مهران،لاله،آرمان،نگار،یاسر،ترانه،حمید،غزل،کاوه،سمیرا،نوید،بهار،داریوش،مهسا،ایمان،شادی،رامین،هانیه،پدرام'.split(
    '،',
  )

const OPINIONS = [
  ['صبح زود نان می‌خواهد', 'پیش از هفت، سر راه مدرسه.'],
  ['نان چاودار را ترجیح می‌دهد', 'می‌گوید تا سه روز تازه می‌ماند.'],
  ['پرداخت ماهانه را دوست دارد', 'یک فاکتور در ماه به جای هر روز.'],
  ['از صف طولانی گله دارد', 'پیشنهادش نوبت‌گیری با پیامک است.'],
  ['بسته‌بندی کاغذی می‌خواهد', 'کیسهٔ پلاستیکی را پس می‌دهد.'],
  ['برش نازک‌تر می‌پسندد', 'برای توستر خانه‌اش.'],
  ['شیرینی کم‌شکر می‌خواهد', 'مادرش دیابت دارد.'],
  ['تحویل در خانه را امتحان کرد', 'راضی بود، ولی نیم ساعت دیر رسید.'],
  ['کارت هدیه خرید', 'برای همسایهٔ تازه‌شان.'],
  ['جمعه‌ها بیشتر می‌خرد', 'مهمان دارند، معمولاً هشت نفر.'],
  ['طعم هل را دوست ندارد', 'در کیک هم نباشد.'],
  ['قیمت را منصفانه می‌داند', 'با دو نانوایی دیگر مقایسه کرده است.'],
  ['کارگاه بچه‌ها را پرسید', 'دختر شش‌ساله دارد.'],
  ['ساعت کار طولانی‌تر می‌خواهد', 'ساعت نه شب از کار برمی‌گردد.'],
  ['ما را به دوستش معرفی کرد', 'دوستش هم مشتری شد.'],
]

function seedInterviews(store: Store, brainId: string) {
  const opinionHubs: string[] = []
  for (const [customer, name] of CUSTOMERS.entries()) {
    // Starts afresh for each customer, so one chain of notes doesn't run into the next.
    let previous = ''
    for (const [opinion, [what, detail]] of OPINIONS.entries()) {
      // Customers lie four days apart and their notes 2.4 hours. The last note gets 140 - 116 -
      // 1.4 = 22.6 days, so none is in the future.
      const age = 140 - customer * 4 - opinion * 0.1
      const id = addNote(store, brainId, `${name}: ${what}`, `${name} ${what}. ${detail}`, age)
      if (previous) addLink(store, id, previous)
      // Keeps the first customer's note as the hub of this opinion.
      opinionHubs[opinion] ??= id
      // The first test stops a hub from linking to itself. The second picks every third opinion:
      // customer 1 links for 2, 5, 8, 11 and 14.
      if (opinionHubs[opinion] !== id && (customer + opinion) % 3 === 0)
        addLink(store, id, opinionHubs[opinion])
      previous = id
    }
  }
}
