import { computed } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { type PreferenceName, type Preferences, usePreference } from '@/foundation/preferences/preferences'
import { useIsMobile } from '@/ui/layout/useIsMobile'
import type { CommandEntry } from './CommandEntry'
import { unless } from './conversationReasons'

/** A value of a preference, and the key of its text. */
type Choice<Value> = [value: Value, textKey: string]

const OFF_ON: Choice<boolean>[] = [
  [false, 'slash-commands.value-off'],
  [true, 'slash-commands.value-on'],
]

/** They change nothing on a phone, whose settings leave them out too. */
const WIDE_ONLY = ['width', 'background', 'sidebar-style', 'index']

export function usePreferenceCommands() {
  const isMobile = useIsMobile()

  const commands = computed<CommandEntry[]>(() => [
    {
      id: 'width',
      icon: 'icon-[solar--ruler-bold]',
      labelKey: 'chat-size',
      keywords: 'size compact expanded wide',
      ...cycle('chatWidth', [
        ['compact', 'compact'],
        ['expanded', 'expanded'],
      ]),
    },
    {
      id: 'layout',
      icon: 'icon-[solar--widget-2-bold]',
      labelKey: 'composer-controls',
      keywords: 'composer inline stacked controls',
      reason: unless(isMobile.value, 'phone-only'),
      ...cycle('composerLayout', [
        ['inline', 'inside-the-composer'],
        ['stacked', 'above-the-composer'],
      ]),
    },
    {
      id: 'background',
      icon: 'icon-[solar--gallery-bold]',
      labelKey: 'chat-background',
      keywords: 'backdrop pattern dots lines',
      ...cycle('chatBackground', [
        ['none', 'solid'],
        ['dots', 'background-dots'],
        ['lines', 'background-lines'],
      ]),
    },
    {
      id: 'sidebar-style',
      icon: 'icon-[solar--sidebar-minimalistic-bold]',
      labelKey: 'sidebar-style',
      keywords: 'classic island',
      ...cycle('sidebarStyle', [
        ['classic', 'sidebar-classic'],
        ['island', 'sidebar-island'],
      ]),
    },
    {
      id: 'index',
      icon: 'icon-[solar--list-check-bold]',
      labelKey: 'message-index',
      keywords: 'questions rail list minimal',
      ...cycle('chatIndexRail', [
        ['lines', 'message-index-lines'],
        ['list', 'message-index-list'],
      ]),
    },
    {
      id: 'motion',
      icon: 'icon-[solar--bolt-bold]',
      labelKey: 'reduce-motion',
      keywords: 'animations performance potato',
      ...cycle('reduceMotion', OFF_ON),
    },
    {
      id: 'privacy',
      icon: 'icon-[solar--eye-closed-bold]',
      labelKey: 'hide-personal-information',
      keywords: 'blur scramble personal email',
      ...cycle('hidePersonalInfo', OFF_ON),
    },
    {
      id: 'wrap',
      icon: 'icon-[solar--code-bold]',
      labelKey: 'wrap',
      keywords: 'code scroll blocks',
      ...cycle('codeBlockWrap', OFF_ON),
    },
  ])
  return computed(() => commands.value.filter(({ id }) => !isMobile.value || !WIDE_ONLY.includes(id)))
}

/** Shows a preference's value, and moves it on to the next choice. */
function cycle<Name extends PreferenceName>(name: Name, choices: Choice<Preferences[Name]>[]) {
  const preference = usePreference(name)
  const index = choices.findIndex(([value]) => value === preference.value)
  return {
    value: translate(choices.at(index)![1]),
    run() {
      preference.value = choices[(index + 1) % choices.length]![0]
    },
  }
}
