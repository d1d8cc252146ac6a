import { partialMatchKey, type QueryKey } from '@tanstack/vue-query'
import { COUNCIL_HISTORY_SCOPE, RESEARCH_HISTORY_SCOPE } from './messageQueryKeys'
import { type OptionalId, userPart } from './queryKeyParts'

function laboratoryKeys<Domain extends string>(domain: Domain) {
  const byUser = (uid: OptionalId) => [domain, userPart(uid)] as const
  return {
    all: [domain] as const,
    byUser,
    lab: (uid: OptionalId) => [...byUser(uid), 'lab'] as const,
    conversations: (uid: OptionalId) => [...byUser(uid), 'conversations'] as const,
  }
}

const council = laboratoryKeys('council')
const research = laboratoryKeys('research')

export const councilQueryKeys = {
  ...council,
  presets: (uid: OptionalId) => [...council.byUser(uid), 'presets'] as const,
}

export const researchQueryKeys = {
  ...research,
  config: (uid: OptionalId) => [...research.byUser(uid), 'config'] as const,
}

/** By the name that stands for a workspace. Undefined for a real one. */
export const laboratoryKeysOf = (workspaceId: string | undefined) =>
  [
    { name: COUNCIL_HISTORY_SCOPE, keys: councilQueryKeys },
    { name: RESEARCH_HISTORY_SCOPE, keys: researchQueryKeys },
  ].find(({ name }) => name === workspaceId)?.keys

/** Conversations of the laboratory lie in lists of their own. */
export function isLabConversationList(queryKey: QueryKey, uid: string) {
  return [councilQueryKeys, researchQueryKeys].some((keys) =>
    partialMatchKey(queryKey, keys.conversations(uid)),
  )
}
