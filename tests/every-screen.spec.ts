import { readdirSync } from 'node:fs'
import { KNOWLEDGE_ARTICLE_IDS } from '../app/foundation/navigation/knowledgeArticleIds'
import { SETTINGS_TABS } from '../app/foundation/overlays/useSettingsOverlay'
import { benchPathOf } from '../app/playground/frame/benchPathOf'
import { readTexts, textFiles } from '../scripts/vite-room-texts'
import { apiOf, samplePerson, signInQuietly } from './localService'
import { seriousFaults } from './seriousFaults'
import { expect, type Page, test } from './test'

type Api = ReturnType<typeof apiOf>

interface Screen {
  /** A `:name` stands for the id of a sample record. */
  path: string
  /** The sample person who opens it; a visitor by default. */
  as?: string
  /** What shows that it has opened. */
  ready?: string
}

const FIRST_PAGE = { page: 1, limit: 5 }
const homeOf = async (api: Api) =>
  (await api.getAllWorkspaces()).find(({ name }) => name === 'کارگاه مینا')!.id
const brainOf = async (api: Api) =>
  (await api.list(await homeOf(api), FIRST_PAGE)).brains.find(({ entryCount }) => entryCount > 0)!.id
const chatOf = async (api: Api) =>
  (await api.getConversationsForSidebar(await homeOf(api), FIRST_PAGE)).conversations[0]!.id

const SAMPLE_IDS: Record<string, (api: Api) => Promise<string>> = {
  chat: chatOf,
  share: async (api) => (await api.createConversationShare(await chatOf(api))).shareId,
  brain: brainOf,
  entry: async (api) => (await api.getGraph(await brainOf(api))).nodes[0]!.id,
  council: async (api) => (await api.getCouncilConversations(FIRST_PAGE)).conversations[0]!.id,
  research: async (api) => (await api.getAgenticResearchConversations(FIRST_PAGE)).conversations[0]!.id,
  ticket: async (api) => (await api.getSupportTickets()).results[0]!.id,
  invitation: async (api) => (await api.getMyInvitations())[0]!.id,
}

const overlay = (hash: string): Screen => ({ path: `/chat#${hash}`, as: 'mina', ready: '[role="dialog"]' })
const transcript = (path: string): Screen => ({ path, as: 'mina', ready: '[data-message-id]' })

const PRODUCT: Screen[] = [
  ...[
    'sign-in',
    'sign-up',
    'forgot-password',
    'reset-password',
    'verify-email',
    'handoff',
    'handoff/complete',
  ].map((name) => ({ path: `/auth/${name}` })),
  ...['models', 'knowledge', 'releases', 'download', 'support', 'tos', 'account-deletion', 'nowhere'].map(
    (name) => ({
      path: `/${name}`,
    }),
  ),
  ...KNOWLEDGE_ARTICLE_IDS.map((id) => ({ path: `/knowledge/${id}` })),
  { path: '/models/elm/reasoner', ready: '[role="dialog"]' },
  { path: '/invitation?id=:invitation', as: 'kian' },
  ...['/chat', '/laboratory/council', '/laboratory/agentic-research'].map((path) => ({
    path,
    as: 'mina',
    ready: '.composer-text',
  })),
  transcript('/chat/:chat'),
  transcript('/shared/chat/:share'),
  transcript('/laboratory/council/:council'),
  transcript('/laboratory/agentic-research/:research'),
  { path: '/brains/:brain', as: 'mina' },
  ...[
    'search',
    'laboratory',
    'brains/:brain',
    'brains/:brain/:entry',
    'support',
    'support/:ticket',
    'settings',
  ].map(overlay),
  ...SETTINGS_TABS.map((tab) => overlay(`settings/${tab}`)),
]

const BENCHES: Screen[] = readdirSync('app/playground', { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('Page.vue') && !file.startsWith('frame/'))
  .map((file) => ({ path: benchPathOf(file), as: 'mina', ready: 'h1, button' }))

const TEXT_KEYS = new Set(
  textFiles('fa')
    .flatMap((file) => Object.keys(readTexts(file)))
    .filter((key) => /[.-]/.test(key)),
)

/** The browser logs every 404: for a setting that was never saved, and for the benches' made-up Brains and entries. */
const EXPECTED_404 = /\/(me\/instructions|me\/favorite-models|brains\/brain-\w+|brain-entries\/entry-\w+)$/

const LOOKS = [
  { locale: 'fa', colorScheme: 'dark', width: 390 },
  { locale: 'en', colorScheme: 'light', width: 390 },
  { locale: 'en', colorScheme: 'dark', width: 1440 },
] as const

for (const { locale, colorScheme, width } of LOOKS) {
  test.describe(`${locale}, ${colorScheme}, ${width} px`, () => {
    test.use({
      colorScheme,
      viewport: { width, height: 844 },
      hasTouch: width === 390,
      isMobile: width === 390,
    })
    for (const screen of PRODUCT) {
      test(`${screen.path} opens cold`, async ({ page }) => {
        const faults = await openCold(page, screen, locale)
        const overflow = await page.evaluate(sidewaysOverflow)
        expect([...(await seriousFaults(page)), ...overflow, ...faults]).toEqual([])
      })
    }
  })
}

for (const screen of BENCHES) {
  test(`${screen.path} opens cold`, async ({ page }) => {
    expect(await openCold(page, screen, 'en')).toEqual([])
  })
}

for (const path of ['/emergency.html', '/security-verification.html']) {
  test(`${path} opens cold`, async ({ page }) => {
    const faults = watchFaults(page)
    await page.goto(path, { waitUntil: 'networkidle' })
    expect(faults).toEqual([])
  })
}

/** The returned list goes on growing while the page is open. */
async function openCold(page: Page, { path, as, ready = 'h1' }: Screen, locale: string) {
  if (as) await signInQuietly(page, samplePerson(as))
  let address = path
  for (const [slot, name] of path.matchAll(/:(\w+)/g)) {
    address = address.replace(slot, await SAMPLE_IDS[name!]!(apiOf(page)))
  }

  const faults = watchFaults(page)
  await page.goto(`/${locale}${address}`, { waitUntil: 'networkidle' })
  await expect(page.locator(ready).last()).toBeAttached()
  // The error page has a heading too.
  await expect(page.locator('[data-error-page]')).toHaveCount(path === '/nowhere' ? 1 : 0)
  const words = await page.evaluate(shownTexts)
  faults.push(...words.filter((word) => TEXT_KEYS.has(word)).map((key) => `raw text key: ${key}`))
  // A Persian zero is a dot.
  faults.push(...words.filter((word) => /[·•] ?[۰-۹]/.test(word)).map((text) => `ten times as many: ${text}`))
  return faults
}

function watchFaults(page: Page) {
  const faults: string[] = []
  page.on('console', (message) => {
    const { url } = message.location()
    if (message.type() === 'error' && !EXPECTED_404.test(url))
      faults.push(`console: ${message.text()} at ${url}`)
  })
  page.on('request', (request) => {
    const { protocol, hostname } = new URL(request.url())
    if (protocol.startsWith('http') && hostname !== '127.0.0.1') faults.push(`request: ${request.url()}`)
  })
  return faults
}

function shownTexts() {
  return [...document.body.querySelectorAll(':not(code, pre, script)')].flatMap((element) => [
    element.childElementCount ? '' : (element.textContent?.trim() ?? ''),
    ...['aria-label', 'title', 'placeholder'].map((name) => element.getAttribute(name) ?? ''),
  ])
}

/** The page, and every box that scrolls a whole screen, has to fit the window's width. */
function sidewaysOverflow() {
  const scrollsScreen = (box: Element) =>
    box.clientHeight > innerHeight / 2 && /auto|scroll/.test(getComputedStyle(box).overflowX)
  return [document.documentElement, ...[...document.body.querySelectorAll('*')].filter(scrollsScreen)]
    .filter((box) => box.scrollWidth > box.clientWidth + 1)
    .map((box) => `scrolls sideways: ${box.outerHTML.slice(0, 120)}`)
}
