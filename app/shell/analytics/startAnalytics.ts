import { until } from '@vueuse/core'
import { computed, watch } from 'vue'
import type { Router } from 'vue-router'
import {
  type ProductAnalyticsSettings,
  TAG_NAMES,
  type TagName,
} from '@/foundation/analytics/analyticsVendors'
import { createAnalyticsEventFilter } from '@/foundation/analytics/eventFilter'
import { loadProductAnalytics } from '@/foundation/analytics/loadProductAnalytics'
import { loadTag } from '@/foundation/analytics/loadTag'
import { productAnalyticsQueue } from '@/foundation/analytics/productAnalyticsClient'
import { isCredentialPage, isHiddenFromTags } from '@/foundation/analytics/redactSecrets'
import { tagQueues } from '@/foundation/analytics/useMarketingTracking'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'
import { useService } from '@/foundation/runtime/services'
import { classifySession, settledUidOf } from '@/session/state/sessionSnapshot'
import { createIdentitySync } from './identity'

const OPENING_COMMANDS: Record<TagName, (id: string) => unknown[][]> = {
  googleAnalytics: (id) => [
    ['js', new Date()],
    // Otherwise later hits name the previous page, whose URL may contain a secret, and the document's title,
    // which may be the name of a Brain.
    ['config', id, { page_referrer: document.referrer, page_title: runtimeConfig().BRAND }],
  ],
  gtm: () => [[{ 'gtm.start': Date.now(), event: 'gtm.js' }]],
  meta: (id) => [
    ['set', 'autoConfig', false, id],
    ['init', id],
    ['track', 'PageView'],
  ],
}

const vendors = (__DOUBLES__ && window.analyticsDouble) || { loadProductAnalytics, loadTag }

/** Loads all services that have an id, in parallel. */
export function startAnalytics(router: Router) {
  const { scripts } = runtimeConfig()
  const warn = (error: unknown) => console.warn('[analytics]', error)
  if (scripts.posthog?.apiKey) startProductAnalytics(router, scripts.posthog).catch(warn)
  for (const name of TAG_NAMES) {
    const id = scripts[name]?.id
    if (id) startTag(router, name, id).catch(warn)
  }
}

async function startProductAnalytics(router: Router, settings: ProductAnalyticsSettings) {
  const { BRAND, BRAND_PROPERTIES } = runtimeConfig()
  const session = useService('$session')
  // Waits for the session, so that the first page view isn't attributed to a previous user.
  await until(
    () => classifySession(session.value) !== 'unsettled' && !isCredentialPage(router.currentRoute.value.path),
  ).toBe(true)
  const library = await vendors.loadProductAnalytics(settings, createAnalyticsEventFilter(BRAND_PROPERTIES))

  const syncIdentity = createIdentitySync(BRAND)
  const isSettled = () => settledUidOf(session.value) !== null
  if (isSettled()) syncIdentity(library, session.value.data?.user)
  productAnalyticsQueue.connect(library)
  watch(
    session,
    ({ data }) => isSettled() && productAnalyticsQueue.run(() => syncIdentity(library, data?.user)),
    { flush: 'sync' },
  )
}

async function startTag(router: Router, name: TagName, id: string) {
  const isAllowed = computed(() => router.currentRoute.value.fullPath !== '' && !isHiddenFromTags())
  await until(isAllowed).toBe(true)
  const tag = await vendors.loadTag(name, id)
  await until(isAllowed).toBe(true)
  for (const command of OPENING_COMMANDS[name](id)) tag(...command)

  const queue = tagQueues[name]
  watch(isAllowed, (allowed) => (allowed ? queue.connect(tag) : queue.disconnect()), {
    immediate: true,
    flush: 'sync',
  })
}
