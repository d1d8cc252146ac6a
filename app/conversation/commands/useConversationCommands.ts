import { isAutoModel } from '@api/automaticModels'
import { computed } from 'vue'
import { useRouter } from 'vue-router'
import {
  useCouncilPresetPickerSignals,
  useResearchSetupPickerSignals,
} from '@/foundation/overlays/pickerSignals'
import { modelPagePath } from '@/models/public-page/modelPagePath'
import { useSelectedModel } from '@/models/selection/useSelectedModel'
import { useModelSelectorSignals } from '@/models/selector/useModelSelectorSignals'
import { useModelDisplay } from '@/server-state/models/useModelDisplay'
import {
  useConversationExportDialog,
  useConversationMoveDialog,
  useConversationRenameDialog,
  useConversationShareDialog,
} from '../dialogs/dialogRequests'
import type { CommandEntry } from './CommandEntry'
import { unless } from './conversationReasons'
import { useOpenConversation } from './useOpenConversation'

export function useConversationCommands() {
  const router = useRouter()
  const { reasons, openDialog, togglePin, confirmDelete } = useOpenConversation()
  const { currentModel } = useSelectedModel()
  const { modelDisplayName } = useModelDisplay()
  const modelSelector = useModelSelectorSignals()
  const presetPicker = useCouncilPresetPickerSignals()
  const researchPicker = useResearchSetupPickerSignals()

  function openModelPage() {
    const { id, name } = currentModel.value
    return router.push(modelPagePath(isAutoModel(id) ? null : name))
  }

  return computed<CommandEntry[]>(() => [
    {
      id: 'rename',
      icon: 'icon-[solar--pen-2-bold]',
      labelKey: 'rename',
      keywords: 'title edit name',
      reason: reasons.value.rename,
      run: () => openDialog(useConversationRenameDialog()),
    },
    {
      id: 'share',
      icon: 'icon-[solar--share-bold]',
      labelKey: 'share-conversation',
      keywords: 'link public snapshot',
      reason: reasons.value.share,
      run: () => openDialog(useConversationShareDialog()),
    },
    {
      id: 'export',
      icon: 'icon-[solar--export-bold]',
      labelKey: 'export',
      keywords: 'download save markdown pdf html json csv',
      reason: reasons.value.export,
      run: () => openDialog(useConversationExportDialog()),
    },
    {
      id: 'pin',
      icon: 'icon-[solar--pin-bold]',
      labelKey: 'pin-conversation',
      keywords: 'top priority',
      reason: reasons.value.pin,
      run: togglePin,
    },
    {
      id: 'unpin',
      icon: 'icon-[solar--pin-bold]',
      labelKey: 'unpin-conversation',
      keywords: 'top priority',
      reason: reasons.value.unpin,
      run: togglePin,
    },
    {
      id: 'move',
      icon: 'icon-[solar--folder-bold]',
      labelKey: 'move-to-folder',
      keywords: 'folder organize project',
      surface: 'chat',
      reason: reasons.value.move,
      run: () => openDialog(useConversationMoveDialog()),
    },
    {
      id: 'model',
      icon: 'icon-[solar--transfer-horizontal-bold]',
      keywords: 'change switch select ai',
      surface: 'chat',
      reason: unless(modelSelector.isAvailable.value, 'chat-only'),
      value: modelDisplayName(currentModel.value),
      run: modelSelector.requestOpen,
    },
    {
      id: 'preset',
      icon: 'icon-[solar--users-group-rounded-bold]',
      keywords: 'council models change switch',
      surface: 'council',
      reason: unless(presetPicker.isAvailable.value, 'council-only'),
      run: presetPicker.requestOpen,
    },
    {
      id: 'research-setup',
      icon: 'icon-[solar--tuning-2-bold]',
      keywords: 'models depth breadth configure',
      surface: 'research',
      reason: unless(researchPicker.isAvailable.value, 'research-only'),
      run: researchPicker.requestOpen,
    },
    {
      id: 'model-page',
      icon: 'icon-[solar--info-circle-bold]',
      keywords: 'specs details info sheet',
      surface: 'chat',
      value: modelDisplayName(currentModel.value),
      run: openModelPage,
    },
    {
      id: 'delete',
      icon: 'icon-[solar--trash-bin-2-bold]',
      labelKey: 'delete',
      keywords: 'remove trash',
      shortcut: 'delete-conversation',
      isDangerous: true,
      reason: reasons.value.delete,
      run: confirmDelete,
    },
  ])
}
