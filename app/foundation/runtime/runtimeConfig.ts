import type { AnalyticsScripts } from '../analytics/analyticsVendors'
import type { Locale } from '../i18n/locales'

export const EXTERNAL_LINK_NAMES = [
  'feedback',
  'supportEmail',
  'privacyEmail',
  'x',
  'instagram',
  'benchmarks',
] as const
type ExternalLink = (typeof EXTERNAL_LINK_NAMES)[number]

/** Settings of the deployment, written into the page at build time. */
export interface RuntimeConfig {
  public: {
    API_ENDPOINT: string
    /** Whether it honours `idempotency-key`. */
    API_KNOWS_REPEATS: boolean
    /** Of the last desktop release, whose installers are on the download host. */
    DESKTOP_APP_VERSION: string
    WEB_ENDPOINT: string
    RECAPTCHA_SITE_KEY: string
    IS_CAPACITOR: boolean
    APP_VERSION: string
    OPTIMISTIC_IDENTITY_BOOT: string
    POSTHOG_PRIVACY_MASKING: string | boolean
    SOCIAL_CARDS: Record<string, { path: string; width: number; height: number }>
    BRAND: string
    BRAND_PROPERTIES: Record<string, string>
    DISTRIBUTION_CHANNEL: string
    ANDROID_UPDATE_MANIFEST_URL: string
    UPDATE_DEBUG: boolean
    /** Host of the installers; never the app's own origin. */
    DOWNLOAD_HOST: string
    EXTERNAL_LINKS: Partial<Record<ExternalLink, string>>
    /** Defaults to the main endpoint. */
    FINANCIAL_ENDPOINT?: string
    scripts: AnalyticsScripts
    i18n: { baseUrl: string; defaultLocale: string; locales: readonly Locale[] }
  }
  app: { baseURL: string; buildId: string; cdnURL: string }
}

declare global {
  var __RUNTIME__: RuntimeConfig | undefined
}

let config: RuntimeConfig | undefined

export function runtimeConfig(): RuntimeConfig['public'] {
  config ??= takeRecord()
  return config.public
}

function takeRecord(): RuntimeConfig {
  const record = globalThis.__RUNTIME__
  if (!record) throw new Error('Missing runtime config')
  delete globalThis.__RUNTIME__
  return record
}

/** The API endpoint. Throws if it isn't set. */
export function requireApiEndpoint(): string {
  const endpoint = runtimeConfig().API_ENDPOINT
  if (!endpoint) throw new Error('Missing public runtime config: API_ENDPOINT')
  return endpoint
}
