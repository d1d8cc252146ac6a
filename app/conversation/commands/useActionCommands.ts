import { computed } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { nextLocale } from '@/foundation/i18n/i18n'
import { LOCALES } from '@/foundation/i18n/locales'
import { newConversationRoute, surfaceOfRoute } from '@/foundation/navigation/conversationRoutes'
import { useSearchOverlay } from '@/foundation/overlays/useSearchOverlay'
import { useColorMode } from '@/foundation/preferences/useColorMode'
import { useSidebar } from '@/foundation/preferences/useSidebar'
import { useChooseLanguage } from '@/server-state/account/useChooseLanguage'
import { useSelectedConversation } from '@/server-state/conversations/useSelectedConversation'
import { useCurrentWorkspace } from '@/server-state/workspaces/useCurrentWorkspace'
import { useWorkspacePermissions } from '@/server-state/workspaces/useWorkspacePermissions'
import { useWorkspaceQuery } from '@/server-state/workspaces/workspaceQueries'
import { useWorkspaceInviteDialog } from '../dialogs/dialogRequests'
import type { CommandEntry } from './CommandEntry'
import { unless } from './conversationReasons'

const NEW_TEXTS = {
  chat: { labelKey: 'new-chat' },
  council: { labelKey: 'new-council', descriptionKey: 'slash-commands.new-council-description' },
  research: { labelKey: 'new-research', descriptionKey: 'slash-commands.new-research-description' },
}

const englishNames = new Intl.DisplayNames('en', { type: 'language' })
const LANGUAGES = LOCALES.map(({ code, name }) => `${name} ${englishNames.of(code)}`).join(' ')

export function useActionCommands() {
  const route = useRoute()
  const router = useRouter()
  const { selectedConversationId } = useSelectedConversation()
  const { currentWorkspaceId } = useCurrentWorkspace()
  const { canManage } = useWorkspacePermissions(useWorkspaceQuery(currentWorkspaceId).data)
  const { openSearch } = useSearchOverlay()
  const { toggleSidebar } = useSidebar()
  const { toggleColorMode } = useColorMode()
  const { chooseLanguage } = useChooseLanguage()

  function invite() {
    const workspaceId = currentWorkspaceId.value
    if (workspaceId) useWorkspaceInviteDialog().open({ workspaceId })
  }

  return computed<CommandEntry[]>(() => [
    {
      id: 'new',
      icon: 'icon-[solar--pen-new-square-bold]',
      keywords: 'chat conversation start create council research',
      ...NEW_TEXTS[surfaceOfRoute(route)],
      shortcut: 'new-chat',
      reason: unless(!!(route.params.id || selectedConversationId.value), 'already-here'),
      run: () => router.push(newConversationRoute(route)),
    },
    {
      id: 'search',
      icon: 'icon-[solar--magnifer-bold]',
      keywords: 'find chats conversations',
      shortcut: 'search-conversations',
      run: openSearch,
    },
    {
      id: 'invite',
      icon: 'icon-[solar--user-plus-bold]',
      labelKey: 'add-members',
      keywords: 'members workspace team email',
      surface: 'chat',
      reason: unless(!!currentWorkspaceId.value, 'no-workspace') ?? unless(canManage.value, 'admins-only'),
      run: invite,
    },
    {
      id: 'sidebar',
      icon: 'icon-[solar--siderbar-bold]',
      keywords: 'toggle collapse panel',
      shortcut: 'toggle-sidebar',
      run: toggleSidebar,
    },
    {
      id: 'theme',
      icon: 'icon-[solar--moon-bold]',
      keywords: 'dark light mode appearance',
      shortcut: 'toggle-theme',
      run: toggleColorMode,
    },
    {
      id: 'language',
      icon: 'icon-[solar--global-bold]',
      keywords: `${LANGUAGES} عربي locale rtl`,
      shortcut: 'toggle-language',
      run: () => chooseLanguage(nextLocale()),
    },
  ])
}
