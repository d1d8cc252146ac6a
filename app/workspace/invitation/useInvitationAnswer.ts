import type { Invitation } from '@api/records'
import { computed, shallowRef } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import type { ReactiveFlag } from '@/server-state/cache/usePrivateQuery'
import {
  useAcceptInvitationMutation,
  useRejectInvitationMutation,
} from '@/server-state/workspaces/workspaceMutations'
import { useMyInvitationsQuery } from '@/server-state/workspaces/workspaceQueries'
import { reportOutcome } from '@/ui/toast/reportOutcome'
import { useEnterWorkspace } from '../useEnterWorkspace'

export type Answer = 'accept' | 'decline'

export interface RunningAnswer {
  invitation: Invitation
  answer: Answer
}

interface Options {
  enabled?: ReactiveFlag
  onAnswered?: (answer: Answer) => void
  /** False once the user no longer waits for the workspace to open. */
  isAwaited?: () => boolean
}

/** The user's open invitations, with accept and decline. Accepting opens the workspace. */
export function useInvitationAnswer({ enabled, onAnswered, isAwaited }: Options = {}) {
  const query = useMyInvitationsQuery(enabled)
  const mutations = { accept: useAcceptInvitationMutation(), decline: useRejectInvitationMutation() }
  const enterWorkspace = useEnterWorkspace(isAwaited)
  const running = shallowRef<RunningAnswer>()

  // The list is frozen until the response arrives, since the event may come first.
  const invitations = computed<Invitation[]>((shown) => {
    if (running.value && shown) return shown
    return query.data.value?.filter(({ status }) => status === 'PENDING') ?? []
  })

  async function respond(invitation: Invitation, answer: Answer) {
    // The toast shows its invitation until it has faded.
    if (running.value || !invitations.value.includes(invitation)) return
    running.value = { invitation, answer }
    const request = mutations[answer].mutateAsync({ token: invitation.token })
    if (await reportOutcome(request, answer === 'decline' ? translate('invitation-rejected') : undefined)) {
      if (answer === 'accept') enterWorkspace(invitation.workspaceId, translate('invitation-accepted'))
      onAnswered?.(answer)
    }
    running.value = undefined
  }

  return { query, invitations, running, respond }
}
