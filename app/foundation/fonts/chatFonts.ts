import { computed } from 'vue'
import { useLocale } from '../i18n/i18n'
import { usePreference } from '../preferences/preferences'

export const LATIN_CHAT_FONTS = ['Geist', 'Rubik', 'Fira Code', 'Roboto', 'Shantell Sans'] as const
export const ARABIC_CHAT_FONTS = ['Yekan Bakh'] as const
export const DEFAULT_LATIN_CHAT_FONT = 'Geist'
export const DEFAULT_ARABIC_CHAT_FONT = 'Yekan Bakh'

export interface LocaleFontConfig {
  fonts: string[]
  default: string
  includeLatinFonts: boolean
  placement: 'primary' | 'fallthrough'
  /** The address of the style sheet that loads the fonts. */
  stylesheet: string
  /** Text key of the label in settings. */
  labelKey: string
}

/** Additional fonts per locale. */
export const LOCALE_FONT_CONFIGS: Record<string, LocaleFontConfig> = {}

const ARABIC_FAMILY = 'var(--font-arabic-ui, "Yekan Bakh")'
const LATIN_FAMILIES: Record<string, string> = {
  Geist: '"Geist Variable"',
  Rubik: '"Rubik Variable"',
  'Fira Code': '"Fira Code Variable"',
  Roboto: '"Roboto Variable"',
  'Shantell Sans': '"Shantell Sans Variable"',
}
const GENERIC_FAMILIES: Record<string, string> = { 'Fira Code': 'monospace' }

const latinFamily = (font: string) => LATIN_FAMILIES[font] ?? LATIN_FAMILIES[DEFAULT_LATIN_CHAT_FONT]!
const isArabicFont = (font: string) => (ARABIC_CHAT_FONTS as readonly string[]).includes(font)
const isLatinFont = (font: string) => Object.hasOwn(LATIN_FAMILIES, font)
const localeFamily = (font: string) => LATIN_FAMILIES[font] ?? `"${font}"`

export const localeFontChoices = ({ fonts, includeLatinFonts }: LocaleFontConfig) =>
  includeLatinFonts ? [...fonts, ...LATIN_CHAT_FONTS] : fonts

function chatFontFamily(
  latinFont: string,
  locale?: { font: string; placement: LocaleFontConfig['placement'] },
) {
  return [
    ARABIC_FAMILY,
    locale?.placement === 'primary' && localeFamily(locale.font),
    latinFamily(latinFont),
    locale?.placement === 'fallthrough' && localeFamily(locale.font),
    GENERIC_FAMILIES[latinFont],
    ARABIC_FAMILY,
    'sans-serif',
    'Tahoma',
  ]
    .filter(Boolean)
    .join(', ')
}

/** The font stack for a preview. Load the font with `loadFontFace`. */
export function fontPreviewStack(font: string) {
  if (isArabicFont(font)) return [ARABIC_FAMILY, '"Yekan Bakh"', 'sans-serif'].join(', ')
  const isLocaleFont = Object.values(LOCALE_FONT_CONFIGS).some(({ fonts }) => fonts.includes(font))
  if (isLocaleFont && !isLatinFont(font)) return [ARABIC_FAMILY, localeFamily(font), 'sans-serif'].join(', ')
  return [ARABIC_FAMILY, latinFamily(font), GENERIC_FAMILIES[font], 'sans-serif', 'Tahoma']
    .filter(Boolean)
    .join(', ')
}

export function useChatFont() {
  const { code } = useLocale()
  const chatPreferredFont = usePreference('chatLatinFont')
  const chatPreferredArabicFont = usePreference('chatArabicFont')
  const localeFonts = usePreference('chatLocaleFonts')

  const isArabicLocale = computed(() => code.value === 'ar')
  const localeFontConfig = computed(() => LOCALE_FONT_CONFIGS[code.value] ?? null)
  const latinFont = computed(() =>
    isLatinFont(chatPreferredFont.value) ? chatPreferredFont.value : DEFAULT_LATIN_CHAT_FONT,
  )
  const arabicFont = computed(() =>
    isArabicLocale.value && isArabicFont(chatPreferredArabicFont.value)
      ? chatPreferredArabicFont.value
      : DEFAULT_ARABIC_CHAT_FONT,
  )
  const localeFont = computed(() => {
    const config = localeFontConfig.value
    if (!config) return null
    const chosen = localeFonts.value[code.value]
    return chosen && localeFontChoices(config).includes(chosen) ? chosen : config.default
  })
  const chatPreferredLocaleFont = computed({
    get: () => localeFont.value ?? '',
    set(font) {
      if (localeFontConfig.value) localeFonts.value = { ...localeFonts.value, [code.value]: font }
    },
  })
  const fontFamily = computed(() => {
    const config = localeFontConfig.value
    const locale =
      config && localeFont.value ? { font: localeFont.value, placement: config.placement } : undefined
    return chatFontFamily(latinFont.value, locale)
  })

  return {
    isArabicLocale,
    localeFontConfig,
    chatPreferredFont,
    chatPreferredArabicFont,
    chatPreferredLocaleFont,
    latinFont,
    arabicFont,
    localeFont,
    fontFamily,
  }
}
