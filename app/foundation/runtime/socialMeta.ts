import type { RuntimeConfig } from './runtimeConfig'

/** Open Graph and Twitter meta tags. Also written into `index.html`, since messengers run no scripts. */
export function socialMeta(settings: RuntimeConfig['public'], locale: string, title: string) {
  const { BRAND, SOCIAL_CARDS, WEB_ENDPOINT, EXTERNAL_LINKS } = settings
  const card = SOCIAL_CARDS[locale] ?? SOCIAL_CARDS.default
  const image = card && new URL(card.path, WEB_ENDPOINT).href
  const tags = {
    'og:type': 'website',
    'og:site_name': BRAND.charAt(0).toUpperCase() + BRAND.slice(1),
    'og:image': image,
    'og:image:width': card?.width,
    'og:image:height': card?.height,
    'og:image:type': 'image/png',
    'og:image:alt': title,
    'twitter:image': image,
    'twitter:image:alt': title,
    'twitter:card': 'summary_large_image',
    'twitter:site': EXTERNAL_LINKS.x && `@${new URL(EXTERNAL_LINKS.x).pathname.slice(1)}`,
  }
  // The cards' `twitter:` tags may have either attribute, `name` or `property`.
  return Object.entries(tags).flatMap(([property, content]) =>
    content ? { property, content: String(content) } : [],
  )
}
