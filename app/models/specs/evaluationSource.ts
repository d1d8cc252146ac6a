import { translate } from '@/foundation/i18n/i18n'
import { EXTERNAL_LINKS } from '@/foundation/navigation/siteLinks'
import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

/** The source of the benchmarks. Those of the local service are samples. */
export function evaluationSource(): { label: string; url: string | null } {
  const isSample = runtimeConfig().API_ENDPOINT.startsWith('http://127.0.0.1:')
  const site = EXTERNAL_LINKS.benchmarks
  return {
    label: translate(isSample ? 'sample-figures' : 'artificial-analysis'),
    url: site ? new URL('/evaluations/', site).href : null,
  }
}
