import { readFileSync } from 'node:fs'
import type { IndexHtmlTransformContext, Plugin } from 'vite'
import { LOCALES, type LocaleCode } from '../app/foundation/i18n/locales.ts'

type Bundle = NonNullable<IndexHtmlTransformContext['bundle']>

const guards = 'session/guards/guards.ts'
const frame = 'shell/layouts/StandaloneWideLayout.vue'
const realtime = ['server-state/startRealtime.ts', 'server-state/realtime/keepConnected.ts']
const chat = [guards, 'shell/layouts/ChatLayout.vue', ...realtime]
const lab = [guards, 'shell/layouts/LabLayout.vue', ...realtime]

/** Lazy modules that a page always needs. Signed-out users see the first page instead of a private one. */
const PAGES: { path: string; isPrivate?: boolean; modules: string[] }[] = [
  { path: 'auth/sign-in', modules: [guards, frame, 'session/pages/SignInPage.vue'] },
  { path: 'auth/sign-up', modules: [guards, frame, 'session/pages/SignUpPage.vue'] },
  { path: '(chat.*)?$', isPrivate: true, modules: [...chat, 'conversation/ChatPage.vue'] },
  { path: 'brains/', isPrivate: true, modules: [...lab, 'brain/BrainPage.vue'] },
  { path: 'laboratory/council', isPrivate: true, modules: [...lab, 'laboratory/council/CouncilPage.vue'] },
  { path: 'laboratory/agentic', isPrivate: true, modules: [...lab, 'laboratory/research/ResearchPage.vue'] },
  { path: 'shared/chat/', modules: [frame, 'conversation/share/SharedConversationPage.vue'] },
  { path: 'invitation', modules: [frame, 'workspace/invitation/InvitationPage.vue'] },
  { path: 'models', modules: [frame, 'models/public-page/ModelsPage.vue'] },
  { path: 'knowledge$', modules: [frame, 'site/knowledge/KnowledgePage.vue'] },
  { path: 'knowledge/', modules: [frame, 'site/knowledge/KnowledgeArticlePage.vue'] },
  { path: 'releases', modules: [frame, 'site/releases/ReleasesPage.vue'] },
  { path: 'download', modules: [frame, 'site/download/DownloadPage.vue'] },
  { path: 'support', modules: [frame, 'site/support/SupportPage.vue'] },
  { path: '', modules: [frame] },
]

/** What a language's texts are drawn with. Names of models and companies are Latin everywhere. */
const FONTS: Record<LocaleCode, RegExp> = {
  fa: /vazirmatn-(arabic|punctuation)|geist-latin-wght/,
  en: /geist-latin-wght/,
  ar: /noto-kufi|vazirmatn-punctuation|geist-latin-wght/,
  es: /geist-latin-wght/,
  ja: /geist-latin-wght/,
  vi: /geist-(latin|vietnamese)-wght/,
}

const MARK = '<img class="arriving" src="/brand/mark.svg" alt="">'
const mark = readFileSync(new URL('../public/brand/mark.svg', import.meta.url), 'utf8')

/**
 * Writes into the page which files each address needs, by language, so that its first script can fetch them together.
 * The mark stands in the page itself, so that it doesn't compete with them.
 */
export function firstFiles(): Plugin {
  return {
    name: 'zorvan:first-files',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle, filename }) {
        if (!filename.endsWith('/index.html')) return
        return html
          .replace('/* first-files */ []', () => JSON.stringify(listFiles(bundle!)))
          .replace(MARK, () => mark.replace('<svg', '<svg class="arriving"'))
      },
    },
  }
}

function listFiles(bundle: Bundle) {
  const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
  const fonts = Object.keys(bundle).filter((file) => file.endsWith('.woff2'))
  const chunkOf = (module: string) => {
    const chunk = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(`/app/${module}`))
    if (!chunk) throw new Error(`Nothing imports ${module} on demand: correct the list of pages`)
    return chunk
  }

  return PAGES.map(({ path, isPrivate, modules }) => {
    const loaded = new Set(['start.ts', ...modules].map(chunkOf))
    // The loop also visits what is added on the way.
    for (const { imports } of loaded)
      for (const chunk of chunks) if (imports.includes(chunk.fileName)) loaded.add(chunk)
    const files = [...loaded].flatMap((chunk) => [chunk.fileName, ...chunk.viteMetadata!.importedCss])
    const later = new Set([...loaded].flatMap(({ dynamicImports }) => dynamicImports))
    const textsIn = (code: string) =>
      chunks.filter(
        ({ fileName, facadeModuleId }) =>
          later.has(fileName) && new RegExp(`/${code}(\\.json|\\.md)?$`).test(facadeModuleId ?? ''),
      )
    const byLocale = LOCALES.map(({ code }) => [
      code,
      [...fonts.filter((file) => FONTS[code].test(file)), ...textsIn(code).map(({ fileName }) => fileName)],
    ])
    return { path, isPrivate, files, byLocale: Object.fromEntries(byLocale) }
  })
}
