import type { MessageActions } from '../message/messageActions'
import { type ActionOptions, useActionContext } from './useActionContext'
import { useBranchAction } from './useBranchAction'
import { useDeleteAction } from './useDeleteAction'
import { useFileActions } from './useFileActions'
import { useTurnActions } from './useTurnActions'

/** What people do with the messages of the open conversation. */
export function useMessageActions(options: ActionOptions): MessageActions {
  const context = useActionContext(options)
  return {
    conversationId: context.conversationId,
    workspaceId: context.workspaceId,
    ...useTurnActions(context),
    ...useBranchAction(context),
    ...useFileActions(context),
    ...useDeleteAction(context),
  }
}
