import type { RuntimeConfig } from '../runtime/runtimeConfig'
import { keepStartOptions, startOption } from './startOptions'

/** Installs the doubles chosen by `?as=phone`, `?as=desktop` and the other start options. */
export async function installDoubles() {
  keepStartOptions()
  const settings = globalThis.__RUNTIME__?.public
  if (settings) overrideSettings(settings)

  const shell = startOption('as')
  if (shell === 'desktop') (await import('./desktopDouble')).installDesktopDouble()
  if (shell === 'installed') (await import('./webAppDouble')).installWebAppDouble()
  if (shell === 'phone' || shell === 'android' || shell === 'ios') {
    if (settings) settings.IS_CAPACITOR = true
    ;(await import('./phoneDouble')).installPhoneDouble(shell === 'ios' ? 'ios' : 'android')
  }
  if (settings && startOption('analytics') === 'on')
    (await import('./analyticsDouble')).installAnalyticsDouble(settings)
}

function overrideSettings(settings: RuntimeConfig['public']) {
  if (startOption('channel')) settings.DISTRIBUTION_CHANNEL = startOption('channel')
  if (startOption('debug') === 'on') settings.UPDATE_DEBUG = true
  const manifest = startOption('manifest') || (startOption('update') && '/phone-update/latest.json')
  if (manifest) settings.ANDROID_UPDATE_MANIFEST_URL = new URL(manifest, settings.API_ENDPOINT).href
}
