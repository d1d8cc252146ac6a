import { createHead } from '@unhead/vue/client'
import { createApp } from 'vue'
import { startQueryCache } from './server-state/startQueryCache'
import { startApi } from './session/startApi'
import { startAuth } from './session/startAuth'
import { startAuthHandoff } from './session/startAuthHandoff'
import { startRecaptcha } from './session/startRecaptcha'
import { startSessionLifecycle } from './session/startSessionLifecycle'
import { onOwnerChange } from './session/userDeparture'
import { i18n, initialLocale, isLocaleCode, setLocale } from './shell/foundation/i18n'
import { installDirectives } from './shell/foundation/installDirectives'
import { installPendingRouteChange } from './shell/foundation/pendingRouteChange'
import { reloadOnMissingChunk } from './shell/foundation/reloadOnMissingChunk'
import type { StartStep } from './shell/foundation/StartStep'
import { startPwa } from './shell/foundation/startPwa'
import { useColorMode } from './shell/foundation/useColorMode'
import { installGoBackStack } from './shell/foundation/useGoBack'
import Root from './shell/frame/Root.vue'
import { createAppRouter } from './shell/frame/router'

/** Strictly one after another: each may use what the ones before it have provided. */
const steps: StartStep[] = [
  startAuth,
  reloadOnMissingChunk,
  installDirectives,
  installGoBackStack,
  installPendingRouteChange,
  startRecaptcha,
  startQueryCache,
  startAuthHandoff,
  startSessionLifecycle,
  startApi,
  startPwa,
]

// Drafts stay on the device, also when the chat isn't opened before somebody else comes.
onOwnerChange((uid) =>
  import('./conversation/useComposerDrafts').then(({ keepOnlyDraftsOf }) => keepOnlyDraftsOf(uid)),
)

export async function start() {
  const locale = initialLocale(location.pathname, document.cookie)
  dropLocaleFromAddress()
  useColorMode()
  await setLocale(locale)

  const app = createApp(Root)
  const router = createAppRouter(app)
  app.use(createHead()).use(i18n)
  for (const step of steps) await step({ app, router })
  // The first navigation begins here, when everything that listens to it is in place.
  app.use(router)
  // What stops the first page shows on the error page.
  await router.isReady().catch(() => {})
  app.mount('#zorvan')
}

/** `/fa/chat` opens `/chat` in Persian. */
function dropLocaleFromAddress() {
  const [, first, ...rest] = location.pathname.split('/')
  if (isLocaleCode(first))
    history.replaceState(history.state, '', `/${rest.join('/')}${location.search}${location.hash}`)
}
