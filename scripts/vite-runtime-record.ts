import { readFileSync } from 'node:fs'
import type { HtmlTagDescriptor, Plugin } from 'vite'
import { HEAD_DEFAULTS } from '../app/foundation/runtime/headDefaults.ts'
import { socialMeta } from '../app/foundation/runtime/socialMeta.ts'
import texts from '../app/shell/texts/fa.json' with { type: 'json' }
import { runtimeRecordOf, usesLocalService } from './runtimeSettings.ts'

const localPage = readFileSync(new URL('./local-page.js', import.meta.url), 'utf8')

/** Writes the runtime record and the default head into the page, before any script of the application runs. */
export function runtimeRecord(): Plugin {
  return {
    name: 'zorvan:runtime-record',
    // After the list of all files, and what the service worker reports.
    closeBundle: {
      order: 'post',
      sequential: true,
      handler() {
        const { mode, logger } = this.environment
        if (mode === 'build')
          logger.info(`The app will talk to ${runtimeRecordOf(process.env).public.API_ENDPOINT}`)
      },
    },
    transformIndexHtml: (html, { filename }) =>
      filename.endsWith('index.html') ? pageWithRecord(html, process.env) : undefined,
  }
}

export function pageWithRecord(html: string, environment: typeof process.env) {
  const settings = runtimeRecordOf(environment)
  const record = JSON.stringify(settings).replaceAll('<', '\\u003c')
  const meta = [
    ...HEAD_DEFAULTS.meta,
    { name: 'description', content: texts['SEO.description'] },
    ...socialMeta(settings.public, settings.public.i18n.defaultLocale, texts['SEO.title']),
  ]
  const tags: HtmlTagDescriptor[] = [
    ...meta.map((attrs) => ({ tag: 'meta', attrs, injectTo: 'head-prepend' as const })),
    ...HEAD_DEFAULTS.link.map((attrs) => ({ tag: 'link', attrs, injectTo: 'head' as const })),
  ]
  if (usesLocalService(environment)) tags.push({ tag: 'script', children: localPage, injectTo: 'head' })
  return { html: html.replace('/* runtime-record */', () => `globalThis.__RUNTIME__ = ${record}`), tags }
}
