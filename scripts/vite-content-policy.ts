import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'
import type { RuntimeConfig } from '../app/foundation/runtime/runtimeConfig.ts'
import { runtimeRecordOf } from './runtimeSettings.ts'

/** Writes the Content-Security-Policy into the page: in a header, it could differ from the page's inline scripts. */
export function contentPolicy(): Plugin {
  return {
    name: 'zorvan:content-policy',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(html, { filename }) {
        const settings = runtimeRecordOf(process.env).public
        // A phone's shell adds inline scripts of its own.
        if (!filename.endsWith('index.html') || settings.IS_CAPACITOR) return
        const policy = policyOf(settings, scriptHashes(html))
        return html.replace(
          '<meta charset="utf-8">',
          `$&<meta http-equiv="Content-Security-Policy" content="${policy}">`,
        )
      },
    },
  }
}

/** Of the inline scripts. */
export const scriptHashes = (html: string) =>
  [...html.matchAll(/<script(?![^>]*\ssrc=)[^>]*>([\s\S]*?)<\/script>/g)].map(
    ([, code]) => `'sha256-${createHash('sha256').update(code!).digest('base64')}'`,
  )

export function policyOf({ API_ENDPOINT, WEB_ENDPOINT, scripts }: RuntimeConfig['public'], hashes: string[]) {
  const service = new URL(API_ENDPOINT).origin
  const { apiHost } = scripts.posthog ?? {}
  const known = [
    ...hashes,
    'https://www.google.com/recaptcha/',
    'https://www.gstatic.com/recaptcha/',
    scripts.posthog && 'https://*.posthog.com',
    // A proxy's path doesn't cover the scripts below it.
    apiHost && new URL(apiHost, WEB_ENDPOINT).origin,
    scripts.googleAnalytics && 'https://www.googletagmanager.com',
    scripts.meta && 'https://connect.facebook.net',
  ]
  return Object.entries({
    'default-src': ["'self'"],
    // A tag manager loads whatever its container names.
    'script-src': ["'self'", ...(scripts.gtm ? ["'unsafe-inline'", 'https:'] : known)],
    // Confetti makes its worker from a blob.
    'worker-src': ["'self'", 'blob:'],
    'style-src': ["'self'", "'unsafe-inline'"],
    'font-src': ["'self'", 'data:'],
    // Answers show pictures from any site, and files may lie on a host of their own.
    'img-src': ["'self'", 'data:', 'blob:', 'https:', service],
    'media-src': ["'self'", 'blob:', 'https:', service],
    // An answer's picture may stand in the answer itself.
    'connect-src': ["'self'", 'data:', 'blob:', 'https:', 'wss:', service, service.replace('http', 'ws')],
    'frame-src': ["'self'", 'https://www.google.com/recaptcha/', 'https://recaptcha.google.com/recaptcha/'],
    'object-src': ["'none'"],
    'base-uri': ["'none'"],
    'form-action': ["'self'"],
  })
    .map(([directive, sources]) => `${directive} ${sources.filter(Boolean).join(' ').trim()}`)
    .join('; ')
}
