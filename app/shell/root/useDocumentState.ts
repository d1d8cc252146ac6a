import { useHead } from '@unhead/vue'
import { computed, watchEffect } from 'vue'
import { useChatFont } from '@/foundation/fonts/chatFonts'
import { loadFontFace } from '@/foundation/fonts/fontFaces'
import { useElectron } from '@/foundation/platform/useElectron'
import { usePlatform } from '@/foundation/platform/usePlatform'
import { usePreference } from '@/foundation/preferences/preferences'

/** Sets fonts and state classes on the root element. */
export function useDocumentState() {
  const isPotato = usePreference('reduceMotion')
  const { isCapacitor } = usePlatform()
  const { platform } = useElectron()
  const { latinFont, isArabicLocale, localeFontConfig } = useChatFont()

  watchEffect(() => loadFontFace(latinFont.value))

  useHead({
    link: computed(() => {
      const href = localeFontConfig.value?.stylesheet
      return href ? [{ key: 'locale-fonts', rel: 'stylesheet' as const, href }] : []
    }),
    htmlAttrs: {
      'data-arabic-ui-font': computed(() => (isArabicLocale.value ? 'noto-kufi-arabic' : undefined)),
      class: {
        '🥔': isPotato,
        'transparent-html': platform === 'darwin',
        'native-scroll-optimized': isCapacitor,
      },
    },
    bodyAttrs: { class: { 'native-platform': isCapacitor } },
  })
}
