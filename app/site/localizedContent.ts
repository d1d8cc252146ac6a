import { computed, shallowReactive, watch } from 'vue'
import { useLocale } from '@/foundation/i18n/i18n'
import { untilLoaded } from '@/foundation/loading/untilLoaded'

/** Long texts that are downloaded for one language at a time, and kept for the rest of the visit. */
export function localizedContent<Content>(load: (locale: string) => Promise<Content>) {
  const { code } = useLocale()
  const loaded = shallowReactive(new Map<string, Content>())

  /** A route awaits this, so that its page opens complete. */
  async function preload(locale = code.value) {
    if (!loaded.has(locale)) loaded.set(locale, await load(locale))
  }

  /** Follows the interface language. While a language loads, the one before it stays. */
  function use() {
    watch(code, (locale) => untilLoaded(() => preload(locale)), { immediate: true })
    return computed<Content | undefined>((previous) => loaded.get(code.value) ?? previous)
  }

  return { preload, use }
}
