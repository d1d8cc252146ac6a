import { conversationQueryKeys } from './conversationQueryKeys'
import { COUNCIL_HISTORY_SCOPE, RESEARCH_HISTORY_SCOPE } from './messageQueryKeys'
import { type OptionalId, userPart } from './queryKeyParts'

function laboratoryKeys<Domain extends string>(domain: Domain) {
  const byUser = (uid: OptionalId) => [domain, userPart(uid)] as const
  return {
    all: [domain] as const,
    byUser,
    lab: (uid: OptionalId) => [...byUser(uid), 'lab'] as const,
    conversations: (uid: OptionalId) => conversationQueryKeys.laboratory(uid, domain),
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
