import { translate } from '@/foundation/i18n/i18n'
import { EXTERNAL_LINKS } from '@/foundation/navigation/siteLinks'

/** The source of the benchmarks. Without a configured URL, the figures are samples. */
export function evaluationSource(): { label: string; url: string | null } {
  const site = EXTERNAL_LINKS.benchmarks
  return site
    ? { label: translate('artificial-analysis'), url: new URL('/evaluations/', site).href }
    : { label: translate('sample-figures'), url: null }
}
