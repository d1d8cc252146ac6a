import { computed, shallowReactive, watch } from 'vue'
import { useLocale } from '@/foundation/i18n/i18n'
import type { LocaleCode } from '@/foundation/i18n/locales'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'

/** Loads long texts per language and caches them. */
export function localizedContent<Content>(load: (locale: LocaleCode) => Promise<Content>) {
  const { code } = useLocale()
  const loaded = shallowReactive(new Map<string, Content>())

  /** Awaited by the route, so that the page renders with its content. */
  async function preload(locale = code.value) {
    if (!loaded.has(locale)) loaded.set(locale, await load(locale))
  }

  /** Follows the interface language. Keeps the previous one while loading. */
  function use() {
    watch(code, (locale) => loadWithRetry(() => preload(locale)), { immediate: true })
    return computed<Content | undefined>((previous) => loaded.get(code.value) ?? previous)
  }

  return { preload, use }
}
