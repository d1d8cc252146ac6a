import { computed } from 'vue'
import { translate } from '@/foundation/i18n/i18n'
import { useMessageSendOperations } from '@/server-state/sending/useMessageSendOperations'
import { useUnsentTexts } from './unsentStore'

/** Says how many texts a sign-out deletes, or the departure from a workspace. Empty if none. */
export function useUnsentWarning(workspaceId?: () => string) {
  const { all } = useUnsentTexts()
  const { operations } = useMessageSendOperations()
  const isThere = (place: { workspaceId: string }) => !workspaceId || place.workspaceId === workspaceId()
  return computed(() => {
    const written = all.value.filter(({ place, kept }) => isThere(place) && !(workspaceId && kept))
    const sent = operations.value.filter(
      ({ status, snapshot }) => isThere(snapshot) && status !== 'ACKNOWLEDGED',
    )
    const count = written.length + sent.length
    return count ? translate('unsent-messages-go', count) : ''
  })
}
