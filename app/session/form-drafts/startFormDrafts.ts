import { deviceStorage } from '@/foundation/preferences/storage'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { onOwnerChange } from '../state/userDeparture'

export const FORM_DRAFT_PREFIX = 'ombrix:form-draft:'

export const formDraftKey = (uid: string, form = '') => `${FORM_DRAFT_PREFIX}${uid}:${form}`

/** Runs at start, so that drafts are removed even if their form is never opened. */
export const startFormDrafts: StartStep = () =>
  onOwnerChange((uid) =>
    deviceStorage.removeWhere(
      (key) => key.startsWith(FORM_DRAFT_PREFIX) && !key.startsWith(formDraftKey(uid)),
    ),
  )
