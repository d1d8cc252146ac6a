import { useHead } from '@unhead/vue'
import { translate, useLocale } from '@/foundation/i18n/i18n'
import { EXTERNAL_LINKS } from '@/foundation/navigation/siteLinks'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

/** Open Graph and Twitter meta tags. */
export function useSocialMeta() {
  const { BRAND, SOCIAL_CARDS, WEB_ENDPOINT } = runtimeConfig()
  const { code } = useLocale()
  const card = () => SOCIAL_CARDS[code.value] ?? SOCIAL_CARDS.default
  const image = () => card() && new URL(card()!.path, WEB_ENDPOINT).href
  const title = () => translate('SEO.title')

  const about = (property: string, content: unknown) => ({ property, content: content as string })
  const forX = (name: string, content: unknown) => ({ name: `twitter:${name}`, content: content as string })
  useHead({
    meta: [
      about('og:type', 'website'),
      about('og:site_name', BRAND.charAt(0).toUpperCase() + BRAND.slice(1)),
      about('og:image', image),
      about('og:image:width', () => card()?.width),
      about('og:image:height', () => card()?.height),
      about('og:image:type', 'image/png'),
      about('og:image:alt', title),
      forX('image', image),
      forX('image:alt', title),
      forX('card', 'summary_large_image'),
      forX('site', EXTERNAL_LINKS.x ? `@${new URL(EXTERNAL_LINKS.x).pathname.slice(1)}` : undefined),
    ],
  })
}
