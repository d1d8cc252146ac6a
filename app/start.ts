import { createHead } from '@unhead/vue/client'
import { initialLocale } from '@/foundation/i18n/savedLocale'
import { startSessionLifecycle } from '@/session/startSessionLifecycle'
import { takeOverEarlierDrafts } from './composer/drafts/earlierDrafts'
// Hears an Enter before the composer is there.
import './composer/editor/repeatedSend'
import { setLocale, translate } from './foundation/i18n/i18n'
import { withoutLocale } from './foundation/i18n/localePath'
import { startCalendar } from './foundation/i18n/today'
import { loadWithRetry } from './foundation/loading/loadWithRetry'
import { reloadOnMissingChunk } from './foundation/loading/reloadOnMissingChunk'
import { ignoreStrayClicks } from './foundation/navigation/ignoreStrayClicks'
import { installPendingRouteChange } from './foundation/navigation/pendingRouteChange'
import { installGoBackStack } from './foundation/navigation/useGoBack'
import { startPwa } from './foundation/platform/startPwa'
import { tabStorage } from './foundation/preferences/storage'
import { useColorMode } from './foundation/preferences/useColorMode'
import { createTranslatableApp } from './foundation/runtime/createTranslatableApp'
import type { StartStep } from './foundation/runtime/StartStep'
import { startQueryCache } from './server-state/cache/startQueryCache'
import { startOutbox } from './server-state/sending/outbox'
import { startRecaptcha } from './session/bot-check/startRecaptcha'
import { startApi } from './session/client/startApi'
import { startAuth } from './session/client/startAuth'
import { startFormDrafts } from './session/form-drafts/startFormDrafts'
import { startAuthHandoff } from './session/handoff/startAuthHandoff'
import { onOwnerChange } from './session/state/userDeparture'
import { connectWithUser } from './shell/layouts/layouts'
import Root from './shell/Root.vue'
import { installDirectives } from './shell/root/installDirectives'
import { createAppRouter } from './shell/router/router'

/** Run in order, since each may use services of the earlier ones. */
const steps: StartStep[] = [
  startCalendar,
  startAuth,
  reloadOnMissingChunk,
  installDirectives,
  ignoreStrayClicks,
  installGoBackStack,
  installPendingRouteChange,
  startRecaptcha,
  startQueryCache,
  startAuthHandoff,
  startFormDrafts,
  takeOverEarlierDrafts,
  startOutbox,
  startSessionLifecycle,
  startApi,
  connectWithUser,
  startPwa,
]

// Removes other users' files even if the chat isn't opened.
onOwnerChange((uid) =>
  import('./composer/attachments/draftUploads').then(({ dropUploads }) =>
    dropUploads((draftId) => !uid || !draftId.startsWith(`${uid}:`)),
  ),
)

export async function start() {
  const locale = initialLocale(location.pathname)
  dropLocaleFromAddress()
  useColorMode()
  await setLocale(locale)

  const app = createTranslatableApp(Root)
  const router = createAppRouter(app)
  app.use(createHead())
  app.config.globalProperties.$t = translate
  for (const step of steps) await step({ app, router })
  // Starts the first navigation, after all listeners are registered.
  app.use(router)
  // The error page shows errors of the first navigation. The mark stays until it has loaded.
  await router.isReady().catch(() => loadWithRetry(() => import('./shell/root/ErrorPage.vue')))
  const container = document.querySelector('#zorvan')!
  container.replaceChildren()
  app.mount(container)
  // The page's first script counts them.
  tabStorage.write('ombrix:start-reloads', null)
}

/** `/fa/chat` opens `/chat` in Persian. */
function dropLocaleFromAddress() {
  const path = withoutLocale(location.pathname)
  if (path !== location.pathname)
    history.replaceState(history.state, '', path + location.search + location.hash)
}
