import { createHead } from '@unhead/vue/client'
import { createApp } from 'vue'
import { i18n, setLocale } from './foundation/i18n/i18n'
import { initialLocale } from './foundation/i18n/keptLocale'
import { withoutLocale } from './foundation/i18n/localePath'
import { reloadOnMissingChunk } from './foundation/loading/reloadOnMissingChunk'
import { installPendingRouteChange } from './foundation/navigation/pendingRouteChange'
import { installGoBackStack } from './foundation/navigation/useGoBack'
import { startPwa } from './foundation/platform/startPwa'
import { useColorMode } from './foundation/preferences/useColorMode'
import { installDirectives } from './foundation/runtime/installDirectives'
import type { StartStep } from './foundation/runtime/StartStep'
import { startQueryCache } from './server-state/cache/startQueryCache'
import { startRecaptcha } from './session/bot-check/startRecaptcha'
import { startApi } from './session/client/startApi'
import { startAuth } from './session/client/startAuth'
import { startFormDrafts } from './session/form-drafts/startFormDrafts'
import { startAuthHandoff } from './session/handoff/startAuthHandoff'
import { startSessionLifecycle } from './session/state/startSessionLifecycle'
import { onOwnerChange } from './session/state/userDeparture'
import { connectWithUser } from './shell/layouts/layouts'
import Root from './shell/Root.vue'
import { createAppRouter } from './shell/router/router'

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
  startFormDrafts,
  startSessionLifecycle,
  startApi,
  connectWithUser,
  startPwa,
]

// Drafts stay on the device, also when the chat isn't opened before somebody else comes.
onOwnerChange((uid) =>
  import('./conversation/drafts/useComposerDrafts').then(({ keepOnlyDraftsOf }) => keepOnlyDraftsOf(uid)),
)

export async function start() {
  const locale = initialLocale(location.pathname)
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
  const path = withoutLocale(location.pathname)
  if (path !== location.pathname)
    history.replaceState(history.state, '', path + location.search + location.hash)
}
