import { translate } from '@/foundation/i18n/i18n'
import { useMessageSendState } from '@/server-state/sending/useMessageSendState'
import { useUnsentTexts } from './unsentStore'
import type { Place } from './unsentText'

/** Says how many texts go with the places that are deleted, or all at a sign-out. Empty if none. */
export function unsentWarning(isGone?: (place: Pick<Place, 'workspaceId' | 'conversationId'>) => boolean) {
  const written = useUnsentTexts().all.value.filter(({ place, kept }) => !isGone || (!kept && isGone(place)))
  const { lifecycle, revision } = useMessageSendState()
  void revision.value
  const sent = lifecycle
    .list()
    .filter(({ status }) => status !== 'ACKNOWLEDGED')
    .filter(
      ({ conversationId, snapshot: { workspaceId } }) => !isGone || isGone({ workspaceId, conversationId }),
    )
  const count = written.length + sent.length
  return count ? translate('unsent-messages-go', count) : ''
}
