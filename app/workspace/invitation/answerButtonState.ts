import type { Invitation } from '@api/records'
import type { Answer, RunningAnswer } from './useInvitationAnswer'

/** While a response is being sent, its button shows a loader and the others are disabled. */
export function answerButtonState(invitation: Invitation, answer: Answer, running?: RunningAnswer) {
  const loading = running?.invitation.id === invitation.id && running.answer === answer
  return { loading, disabled: running !== undefined && !loading }
}
