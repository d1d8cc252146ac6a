import { readFileSync } from 'node:fs'
import type { IndexHtmlTransformContext, Plugin } from 'vite'
import { LOCALES, type LocaleCode } from '../app/foundation/i18n/locales.ts'

type Bundle = NonNullable<IndexHtmlTransformContext['bundle']>

const frame = 'shell/layouts/StandaloneWideLayout.vue'
const lab = 'shell/layouts/LabLayout.vue'
const guards = 'session/guards/guards.ts'
const connection = [guards, 'server-state/startRealtime.ts']

/**
 * Lazy modules that a page always needs, in steps: the first calls are made while the page's own code is on its way.
 * Signed-out users see the first page instead of a private one.
 */
const PAGES: { path: string; isPrivate?: boolean; steps: string[][] }[] = [
  { path: 'auth/sign-in', steps: [[guards, frame, 'session/pages/SignInPage.vue']] },
  { path: 'auth/sign-up', steps: [[guards, frame, 'session/pages/SignUpPage.vue']] },
  {
    path: '(chat.*)?$',
    isPrivate: true,
    steps: [connection, ['shell/layouts/ChatLayout.vue', 'conversation/ChatPage.vue']],
  },
  { path: 'brains/', isPrivate: true, steps: [connection, [lab, 'brain/BrainPage.vue']] },
  {
    path: 'laboratory/council',
    isPrivate: true,
    steps: [connection, [lab, 'laboratory/council/CouncilPage.vue']],
  },
  {
    path: 'laboratory/agentic',
    isPrivate: true,
    steps: [connection, [lab, 'laboratory/research/ResearchPage.vue']],
  },
  { path: 'shared/chat/', steps: [[frame, 'conversation/share/SharedConversationPage.vue']] },
  { path: 'invitation', steps: [[frame, 'workspace/invitation/InvitationPage.vue']] },
  { path: 'models', steps: [[frame, 'models/public-page/ModelsPage.vue']] },
  { path: 'knowledge$', steps: [[frame, 'site/knowledge/KnowledgePage.vue']] },
  { path: 'knowledge/', steps: [[frame, 'site/knowledge/KnowledgeArticlePage.vue']] },
  { path: 'releases', steps: [[frame, 'site/releases/ReleasesPage.vue']] },
  { path: 'download', steps: [[frame, 'site/download/DownloadPage.vue']] },
  { path: 'support', steps: [[frame, 'site/support/SupportPage.vue']] },
  { path: '', steps: [[frame]] },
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
    const chunk = chunks.find(({ facadeModuleId }) => facadeModuleId?.endsWith(`/${module}`))
    if (!chunk) throw new Error(`Nothing imports ${module} on demand: correct the list of pages`)
    return chunk
  }

  return PAGES.map(({ path, isPrivate, steps }) => {
    // The page's own style sheet comes first, since the first paint waits for it.
    const loaded = new Set(['index.html', 'app/start.ts'].map(chunkOf))
    let count = 0
    const files = steps.map((modules, step) => {
      for (const module of modules) loaded.add(chunkOf(`app/${module}`))
      // The loop also visits what is added on the way.
      for (const { imports } of loaded)
        for (const chunk of chunks) if (imports.includes(chunk.fileName)) loaded.add(chunk)
      const added = [...loaded].slice(count)
      count = loaded.size
      const later = new Set(added.flatMap(({ dynamicImports }) => dynamicImports))
      const textsIn = (code: string) =>
        chunks.filter(
          ({ fileName, facadeModuleId }) =>
            later.has(fileName) && new RegExp(`/${code}(\\.json|\\.md)?$`).test(facadeModuleId ?? ''),
        )
      const byLocale = (filesIn: (code: LocaleCode) => string[]) =>
        Object.fromEntries(LOCALES.map(({ code }) => [code, filesIn(code)]))
      return {
        files: added.flatMap((chunk) => [...chunk.viteMetadata!.importedCss, chunk.fileName]),
        fonts: byLocale((code) => fonts.filter((file) => !step && FONTS[code].test(file))),
        texts: byLocale((code) => textsIn(code).map(({ fileName }) => fileName)),
      }
    })
    return { path, isPrivate, steps: files }
  })
}
