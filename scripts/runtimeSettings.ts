import { TAG_NAMES } from '../app/foundation/analytics/analyticsVendors.ts'
import { DEFAULT_LOCALE, LOCALES } from '../app/foundation/i18n/locales.ts'
import { EXTERNAL_LINK_NAMES, type RuntimeConfig } from '../app/foundation/runtime/runtimeConfig.ts'
import project from '../package.json' with { type: 'json' }

type Environment = Record<string, string | undefined>
type Settings = Omit<RuntimeConfig['public'], 'i18n'>

/** A build for a real backend has no defaults for these. */
const REQUIRED = [
  'ZORVAN_API_ENDPOINT',
  'ZORVAN_WEB_ENDPOINT',
  'ZORVAN_DOWNLOAD_HOST',
  'ZORVAN_RECAPTCHA_SITE_KEY',
]

/** Variables that aren't settings of the app. */
const OTHERS = ['PORT', 'SERVICE_PORT', 'DATA', 'SAMPLE_PASSWORD', 'TESTING', 'BUILD_ID']

const KNOWN_FIELDS = { EXTERNAL_LINKS: EXTERNAL_LINK_NAMES, scripts: ['posthog', ...TAG_NAMES] }

const ADDRESSES = [
  'API_ENDPOINT',
  'FINANCIAL_ENDPOINT',
  'WEB_ENDPOINT',
  'DOWNLOAD_HOST',
  'ANDROID_UPDATE_MANIFEST_URL',
] as const

const SAMPLE_LINKS: Settings['EXTERNAL_LINKS'] = {
  feedback: 'https://feedback.zorvan.example/',
  supportEmail: 'support@zorvan.example',
  privacyEmail: 'privacy@zorvan.example',
  x: 'https://x.zorvan.example/zorvan',
  instagram: 'https://instagram.zorvan.example/zorvan',
}

/** Without an address of its own, the app talks to the local service. */
export const usesLocalService = (environment: Environment) => !environment.ZORVAN_API_ENDPOINT

/** Every setting is read from `ZORVAN_<NAME>`: switches as `true` or `false`, records as JSON. */
export function runtimeRecordOf(environment: Environment): RuntimeConfig {
  const missing = REQUIRED.filter((name) => !environment[name])
  if (missing.length && missing.length < REQUIRED.length)
    throw new Error(`A build for a real backend also needs ${missing.join(' and ')}`)

  const defaults = Object.entries(defaultsOf(environment))
  const known = [...OTHERS, ...defaults.map(([name]) => name.toUpperCase())].map((name) => `ZORVAN_${name}`)
  const given = Object.keys(environment).filter((name) => name.startsWith('ZORVAN_'))
  refuseUnknown(given, known)
  if (environment.ZORVAN_TESTING && !usesLocalService(environment))
    throw new Error('A build for a real backend must not have ZORVAN_TESTING')

  const entries = defaults.map(([name, fallback]) => [
    name,
    readSetting(environment, `ZORVAN_${name.toUpperCase()}`, fallback),
  ])
  const settings: Settings = Object.fromEntries(entries)
  for (const [name, fields] of Object.entries(KNOWN_FIELDS))
    refuseUnknown(
      Object.keys(settings[name as keyof typeof KNOWN_FIELDS]),
      fields,
      `ZORVAN_${name.toUpperCase()}.`,
    )
  for (const [name, script] of Object.entries(settings.scripts)) {
    const id = name === 'posthog' ? 'apiKey' : 'id'
    if (!Object(script)[id]) throw new Error(`ZORVAN_SCRIPTS.${name} needs { "${id}": "…" }`)
  }
  checkAddresses(settings)
  if (!usesLocalService(environment))
    settings.ANDROID_UPDATE_MANIFEST_URL ||= new URL(
      '/zorvan/apps/android/latest.json',
      settings.DOWNLOAD_HOST,
    ).href
  if (settings.API_ENDPOINT === new URL(settings.WEB_ENDPOINT).origin)
    throw new Error("ZORVAN_API_ENDPOINT needs a path of its own on the app's host")
  // The app's origin answers every path with its page, which would be saved as the installer.
  if (new URL(settings.DOWNLOAD_HOST).origin === new URL(settings.WEB_ENDPOINT).origin)
    throw new Error("ZORVAN_DOWNLOAD_HOST must not be the app's own origin")
  return {
    public: {
      ...settings,
      i18n: { baseUrl: settings.WEB_ENDPOINT, defaultLocale: DEFAULT_LOCALE, locales: LOCALES },
    },
    app: { baseURL: '/', buildId: environment.ZORVAN_BUILD_ID ?? 'local', cdnURL: '' },
  }
}

function refuseUnknown(names: string[], known: readonly string[], prefix = '') {
  const unknown = names.filter((name) => !known.includes(name)).map((name) => prefix + name)
  if (unknown.length) throw new Error(`Unknown setting: ${unknown.join(', ')}`)
}

function checkAddresses(settings: Settings) {
  const links = Object.entries(settings.EXTERNAL_LINKS).filter(([name]) => !name.endsWith('Email'))
  const addresses = [
    ...ADDRESSES.map((name) => [name, settings[name]]),
    ...links.map(([name, address]) => [`EXTERNAL_LINKS.${name}`, address]),
  ]
  for (const [name, address] of addresses)
    if (address && !(/^https?:/.test(address) && URL.canParse(address)))
      throw new Error(`ZORVAN_${name} must be an address with https://, not "${address}"`)
  for (const name of ['WEB_ENDPOINT', 'DOWNLOAD_HOST'] as const)
    if (new URL(settings[name]).pathname !== '/') throw new Error(`ZORVAN_${name} must not have a path`)
  const web = new URL(settings.WEB_ENDPOINT)
  // Over HTTP, browsers give `crypto.randomUUID` and service workers to this machine alone.
  if (web.protocol === 'http:' && !['127.0.0.1', 'localhost'].includes(web.hostname))
    throw new Error('ZORVAN_WEB_ENDPOINT must begin with https://')
  for (const name of ['API_ENDPOINT', 'FINANCIAL_ENDPOINT'] as const) {
    // Browsers refuse such calls.
    if (web.protocol === 'https:' && settings[name]?.startsWith('http:'))
      throw new Error(`ZORVAN_${name} must begin with https://, as the app does`)
    settings[name] = (settings[name] ?? '').replace(/\/+$/, '')
  }
}

function defaultsOf(environment: Environment): Settings {
  const brand = environment.ZORVAN_BRAND ?? 'zorvan'
  const channel = environment.ZORVAN_DISTRIBUTION_CHANNEL ?? 'direct'
  return {
    API_ENDPOINT: `http://127.0.0.1:${environment.ZORVAN_SERVICE_PORT ?? 5101}`,
    API_KNOWS_REPEATS: true,
    FINANCIAL_ENDPOINT: '',
    WEB_ENDPOINT: `http://127.0.0.1:${environment.ZORVAN_PORT ?? 5100}/`,
    RECAPTCHA_SITE_KEY: 'local-bot-check-site-key-0000000000000000',
    IS_CAPACITOR: false,
    APP_VERSION: project.version,
    DESKTOP_APP_VERSION: project.version,
    OPTIMISTIC_IDENTITY_BOOT: '',
    POSTHOG_PRIVACY_MASKING: 'true',
    SOCIAL_CARDS: { default: { path: '/og.png', width: 1491, height: 886 } },
    BRAND: brand,
    BRAND_PROPERTIES: { brand, distribution_channel: channel },
    DISTRIBUTION_CHANNEL: channel,
    ANDROID_UPDATE_MANIFEST_URL: '',
    UPDATE_DEBUG: false,
    DOWNLOAD_HOST: 'https://downloads.zorvan.example',
    // The app leaves out what isn't named.
    EXTERNAL_LINKS: usesLocalService(environment) ? SAMPLE_LINKS : {},
    scripts: {},
  }
}

function readSetting(environment: Environment, variable: string, fallback: unknown): unknown {
  const text = environment[variable]
  if (!text) return fallback
  if (typeof fallback === 'string') return text
  const value = parseJson(text)
  if (value !== null && typeof value === typeof fallback) return value
  throw new Error(`${variable} must be ${typeof fallback === 'boolean' ? 'true or false' : 'a JSON record'}`)
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}
