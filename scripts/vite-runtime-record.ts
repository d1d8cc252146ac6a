import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'
import { LOCALES } from '../app/foundation/i18n/locales.ts'
import { HEAD_DEFAULTS } from '../app/foundation/runtime/headDefaults.ts'
import type { RuntimeConfig } from '../app/foundation/runtime/runtimeConfig.ts'

const localPage = readFileSync(new URL('./local-page.js', import.meta.url), 'utf8')

/** Writes the runtime record and the default head into the page, before any script of the application runs. */
export function runtimeRecord({ port, servicePort }: { port: number; servicePort: number }): Plugin {
  return {
    name: 'zorvan:runtime-record',
    transformIndexHtml(html, { filename }) {
      if (!filename.endsWith('index.html')) return
      const record = JSON.stringify(localRecord(port, servicePort)).replaceAll('<', '\\u003c')
      return {
        html: html.replace('/* runtime-record */', () => `globalThis.__RUNTIME__ = ${record}`),
        tags: [
          ...HEAD_DEFAULTS.meta.map((attrs) => ({ tag: 'meta', attrs, injectTo: 'head-prepend' as const })),
          ...HEAD_DEFAULTS.link.map((attrs) => ({ tag: 'link', attrs, injectTo: 'head' as const })),
          { tag: 'script', children: localPage, injectTo: 'head' },
        ],
      }
    },
  }
}

function localRecord(port: number, servicePort: number): RuntimeConfig {
  const web = process.env.ZORVAN_WEB_ENDPOINT ?? `http://127.0.0.1:${port}/`
  return {
    public: {
      API_ENDPOINT: process.env.ZORVAN_API_ENDPOINT ?? `http://127.0.0.1:${servicePort}`,
      WEB_ENDPOINT: web,
      RECAPTCHA_SITE_KEY: 'local-bot-check-site-key-0000000000000000',
      IS_CAPACITOR: false,
      APP_VERSION: '1.0.0',
      OPTIMISTIC_IDENTITY_BOOT: '',
      POSTHOG_PRIVACY_MASKING: 'false',
      SOCIAL_CARDS: { default: { path: '/og.png', width: 1491, height: 886 } },
      BRAND: 'zorvan',
      BRAND_PROPERTIES: { brand: 'zorvan', distribution_channel: 'direct' },
      DISTRIBUTION_CHANNEL: 'direct',
      ANDROID_UPDATE_MANIFEST_URL: '',
      UPDATE_DEBUG: false,
      scripts: {},
      i18n: { baseUrl: web, defaultLocale: 'fa', locales: LOCALES },
    },
    app: { baseURL: '/', buildId: 'local', cdnURL: '' },
  }
}
