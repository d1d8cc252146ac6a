import type { Invitation } from '@api/records'
import type { Answer, RunningAnswer } from './useInvitationAnswer'

/** While an answer runs, its button shows the loader and all others are disabled. */
export function answerButtonState(invitation: Invitation, answer: Answer, running?: RunningAnswer) {
  const loading = running?.invitation.id === invitation.id && running.answer === answer
  return { loading, disabled: running !== undefined && !loading }
}
