import { computed } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useAbsoluteLocaleUrl } from '@/foundation/i18n/useAbsoluteLocaleUrl'
import { EXTERNAL_LINKS, SITE_ROUTES } from '@/foundation/navigation/siteLinks'
import { useSettingsOverlay } from '@/foundation/overlays/useSettingsOverlay'
import { useSupportOverlay } from '@/foundation/overlays/useSupportOverlay'

/** A row has an icon or a brand, and an address or an action. */
interface AboutRow {
  label: string
  icon?: string
  brand?: 'x' | 'instagram'
  href?: string
  action?: () => void
}

/** The link groups of the About tab, without the addresses that the deployment leaves unset. */
export function useAboutLinks() {
  const absoluteUrl = useAbsoluteLocaleUrl()
  const { setTab } = useSettingsOverlay()
  const { openSupport } = useSupportOverlay()

  const group = (id: string, rows: AboutRow[]) => ({
    id,
    heading: translate(`about-app-${id}`),
    rows: rows.filter(({ href, action }) => href || action),
  })

  return computed(() => [
    group('legal', [
      {
        label: translate('terms-of-services'),
        icon: 'icon-[solar--clipboard-text-linear]',
        href: absoluteUrl(SITE_ROUTES.termsOfService),
      },
    ]),
    group('support', [
      {
        label: translate('contact-support'),
        icon: 'icon-[solar--letter-linear]',
        action: () => openSupport(),
      },
      {
        label: translate('submit-your-feedback'),
        icon: 'icon-[solar--user-speak-linear]',
        href: EXTERNAL_LINKS.feedback,
      },
      {
        label: translate('about-app-whats-new'),
        icon: 'icon-[solar--stars-linear]',
        action: () => setTab('releases'),
      },
    ]),
    group('connect', [
      { label: translate('about-app-website'), icon: 'icon-[solar--global-linear]', href: absoluteUrl('/') },
      { label: 'X', brand: 'x', href: EXTERNAL_LINKS.x },
      { label: 'Instagram', brand: 'instagram', href: EXTERNAL_LINKS.instagram },
    ]),
  ])
}
