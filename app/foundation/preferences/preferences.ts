import { effectScope, type Ref, shallowRef, watch } from 'vue'
import { usePlatform } from '../platform/usePlatform'
import { deviceStorage } from './storage'

export interface ResearchSetup {
  researchModel: string
  synthesisModel: string
  depth: number
  breadth: number
}

interface PreferenceEntry<T> {
  key: string
  fallback: () => T
  /** Allowed values. Others, perhaps stored by another version, are read as the default. */
  values?: readonly T[]
  /** The default is not written to storage. */
  quiet?: boolean
}

const entry = <T>(key: string, fallback: T, extra: Partial<PreferenceEntry<T>> = {}): PreferenceEntry<T> => ({
  key,
  fallback: () => structuredClone(fallback),
  ...extra,
})

/** The first value is the default. */
export const oneOf = <const T extends string>(key: string, values: readonly [T, ...T[]]) =>
  entry<T>(key, values[0], { values })

export const PREFERENCES = {
  chatWidth: oneOf('chatPreferredWidth', ['compact', 'expanded']),
  chatBackground: oneOf('chatPreferredBackground', ['dots', 'none', 'lines']),
  chatLatinFont: entry('chatPreferredFont', 'Geist'),
  chatArabicFont: entry('chatPreferredArabicFont', 'Yekan Bakh'),
  chatLocaleFonts: entry<Record<string, string>>('chatPreferredLocaleFonts', {}),
  sidebarStyle: oneOf('sidebarStyle', ['classic', 'island']),
  sidebarOpen: oneOf('sidebar-open', ['OPEN', 'CLOSE']),
  hasConversations: entry('sidebar-has-conversations', false, { quiet: true }),
  sidebarFoldersOpen: entry('sidebar-folders-open', false),
  reduceMotion: entry('forcePotato', false),
  hidePersonalInfo: entry('hidePersonalInfo', false),
  modelSelectorRail: entry('ombrix:model-selector-rail', 'all'),
  syncModelOnConversationSwitch: entry('ombrix:sync-model-on-conversation-switch', true),
  composerLayout: oneOf('composerPreferredLayout', ['inline', 'stacked']),
  sidebarBrainsOpen: entry('sidebar-brains-open', false),
  composerWebSearch: entry('composer-web-search', false),
  composerReasoningEffort: entry('composer-reasoning-effort', 'medium'),
  codeBlockWrap: entry('code-block-wrap', true),
  codeThemeLight: entry('chatPreferredCodeThemeLight', 'vitesse-light'),
  codeThemeDark: entry('chatPreferredCodeThemeDark', 'vitesse-dark'),
  chatIndexRail: oneOf('chatPreferredIndexRail', ['lines', 'list']),
  councilPreset: entry('ombrix:council-preset', ''),
  researchSetup: entry<ResearchSetup>('ombrix:research-setup', {
    researchModel: '',
    synthesisModel: '',
    depth: 0,
    breadth: 0,
  }),
  brainIndexSort: oneOf('ombrix:brain-index-sort', ['recent', 'linked', 'title']),
  brainMapBackground: oneOf('ombrix:brain-map-background', ['none', 'dots', 'grid', 'constellation']),
  hapticFeedback: entry('ombrix:haptic-feedback', true),
  chatSmoothFollow: entry('ombrix:chat-smooth-follow', true, {
    fallback: () => !usePlatform().isNativeShell,
  }),
  shortcutOverrides: entry<Record<string, string | null>>('ombrix:shortcut-overrides', {}, { quiet: true }),
}

export type PreferenceName = keyof typeof PREFERENCES
export type Preferences = {
  [Name in PreferenceName]: ReturnType<(typeof PREFERENCES)[Name]['fallback']>
}

const live = new Map<PreferenceName, Ref>()

/** A writable ref per preference, shared in the page and synced with other windows. */
export function usePreference<Name extends PreferenceName>(name: Name): Ref<Preferences[Name]> {
  let value = live.get(name)
  if (!value) {
    value = createPreference(PREFERENCES[name] as PreferenceEntry<Preferences[Name]>)
    live.set(name, value)
  }
  return value as Ref<Preferences[Name]>
}

export function createPreference<T>({ key, fallback, values, quiet }: PreferenceEntry<T>): Ref<T> {
  const read = (text: string | null): T => {
    const value = text === null ? fallback() : parse(text, fallback())
    return values && !values.includes(value) ? fallback() : value
  }
  const write = (value: T) => {
    const text = format(value)
    const isDefault = text === format(fallback())
    if (quiet && isDefault && deviceStorage.read(key) === null) return
    if (deviceStorage.read(key) !== text) deviceStorage.write(key, text)
  }

  const value = shallowRef(read(deviceStorage.read(key))) as Ref<T>
  write(value.value)
  // Detached scope: the component that reads it first may unmount first.
  effectScope(true).run(() => watch(value, write, { flush: 'sync' }))
  if (typeof window !== 'undefined') {
    window.addEventListener('storage', (event) => {
      if (event.key !== key) return
      const next = read(event.newValue)
      if (format(next) === format(value.value)) write(next)
      else value.value = next
    })
  }
  return value
}

function parse<T>(text: string, fallback: T): T {
  if (typeof fallback === 'string') return text as T
  if (typeof fallback === 'boolean') return (fallback ? text !== 'false' : text === 'true') as T
  try {
    const stored: unknown = JSON.parse(text)
    const isRecord = typeof stored === 'object' && stored !== null && !Array.isArray(stored)
    return isRecord ? { ...fallback, ...stored } : fallback
  } catch {
    return fallback
  }
}

const format = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value))

/** Also updates this window, since `storage` events only reach the others. */
export function resetAllPreferences() {
  try {
    for (const { key } of Object.values(PREFERENCES)) {
      const oldValue = localStorage.getItem(key)
      if (oldValue === null) continue
      localStorage.removeItem(key)
      window.dispatchEvent(
        new StorageEvent('storage', { key, oldValue, newValue: null, storageArea: localStorage }),
      )
    }
  } catch {
    // Blocked storage holds nothing to reset.
  }
}
