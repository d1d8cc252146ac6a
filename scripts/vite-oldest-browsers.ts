import type { Plugin } from 'vite'
import { missingFunctions } from './oldestBrowsers.ts'

/**
 * Removes APIs that the oldest supported browsers lack, so that development and tests reveal missing
 * fallbacks.
 */
export function oldestBrowsers({ disable }: { disable: boolean }): Plugin {
  return {
    name: 'zorvan:oldest-browsers',
    transformIndexHtml: () =>
      disable ? [] : [{ tag: 'script', children: removalScript(), injectTo: 'head-prepend' }],
  }
}

/** Attributes stay: a missing one is `undefined`, and only a missing function throws. */
const removalScript = () => `
for (const path of ${JSON.stringify(missingFunctions())}) {
  const names = path.split('.')
  const last = names.pop()
  const name = last.startsWith('@@') ? Symbol[last.slice(2)] : last
  const owner = names.reduce((object, name) => object?.[name], globalThis)
  if (owner && Object.getOwnPropertyDescriptor(owner, name)?.value) delete owner[name]
}`
