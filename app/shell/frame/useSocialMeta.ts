import { useSeoMeta } from '@unhead/vue'
import { translate, useLocale } from '../foundation/i18n'
import { runtimeConfig } from '../foundation/runtimeConfig'
import { EXTERNAL_LINKS } from '../foundation/siteLinks'

/** What other sites show when a page of ours is shared. */
export function useSocialMeta() {
  const { BRAND, SOCIAL_CARDS, WEB_ENDPOINT } = runtimeConfig()
  const { code } = useLocale()
  const card = () => SOCIAL_CARDS[code.value] ?? SOCIAL_CARDS.default
  const image = () => card() && new URL(card()!.path, WEB_ENDPOINT).href
  const title = () => translate('SEO.title')

  useSeoMeta({
    ogType: 'website',
    ogSiteName: BRAND.charAt(0).toUpperCase() + BRAND.slice(1),
    ogImage: image,
    ogImageWidth: () => card()?.width,
    ogImageHeight: () => card()?.height,
    ogImageType: 'image/png',
    ogImageAlt: title,
    twitterImage: image,
    twitterImageAlt: title,
    twitterCard: 'summary_large_image',
    twitterSite: EXTERNAL_LINKS.x ? `@${new URL(EXTERNAL_LINKS.x).pathname.slice(1)}` : undefined,
  })
}
