import type { RouteRecordRaw } from 'vue-router'
import { isKnowledgeArticleId } from '@/foundation/navigation/knowledgeArticleIds'
import type { PageGuard } from '@/foundation/navigation/routeMeta'
import { SITE_ROUTES } from '@/foundation/navigation/siteLinks'
import { usePlatform } from '@/foundation/platform/usePlatform'

const page = { layout: 'standalone-wide', isReadingOnly: true } as const
const knowledge = { ...page, title: 'page.knowledge.title', titleIsHeading: true } as const

const browsersOnly: PageGuard = () => !usePlatform().isNativeShell || { path: '/chat', replace: true }

const preloadBodies = async () => (await import('./knowledge/knowledgeBodies')).knowledgeBodies.preload()
const preloadReleases = async () => (await import('./releases/releaseOverlays')).releaseOverlays.preload()

/** A page and its texts download side by side. */
const withTexts =
  <Page>(component: () => Promise<Page>, texts: () => Promise<void>) =>
  async () =>
    (await Promise.all([component(), texts()]))[0]

export const routes: RouteRecordRaw[] = [
  {
    path: '/knowledge',
    name: 'knowledge',
    component: () => import('./knowledge/KnowledgePage.vue'),
    meta: knowledge,
  },
  {
    path: '/knowledge/:slug',
    name: 'knowledge-article',
    component: withTexts(() => import('./knowledge/KnowledgeArticlePage.vue'), preloadBodies),
    props: true,
    meta: {
      ...knowledge,
      validate: ({ params }) => isKnowledgeArticleId(params.slug) || { message: 'Unknown knowledge article' },
    },
  },
  {
    path: '/releases',
    name: 'releases',
    component: withTexts(() => import('./releases/ReleasesPage.vue'), preloadReleases),
    meta: { ...page, title: 'page.releases.title', titleIsHeading: true },
  },
  {
    path: '/download',
    name: 'download',
    component: () => import('./download/DownloadPage.vue'),
    meta: { ...page, title: 'download', guards: [browsersOnly] },
  },
  {
    path: SITE_ROUTES.support,
    name: 'support',
    component: () => import('./support/SupportPage.vue'),
    meta: { ...page, title: 'support-page.title' },
  },
  {
    path: SITE_ROUTES.termsOfService,
    name: 'terms',
    component: () => import('./legal/TermsPage.vue'),
    meta: page,
  },
  {
    path: '/account-deletion',
    name: 'account-deletion',
    component: () => import('./legal/AccountDeletionPage.vue'),
    meta: page,
  },
]
