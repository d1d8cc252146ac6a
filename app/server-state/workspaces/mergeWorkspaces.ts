import type { Workspace, WorkspaceMember } from '@api/records'

/** Keeps known member names where the new record has only placeholders. */
export function mergeWorkspaces(cached: Workspace, incoming: Workspace): Workspace {
  const members = incoming.members.length ? mergeMembers(cached.members, incoming.members) : cached.members
  return { ...cached, ...incoming, members }
}

export const isNewerWorkspace = (one: Workspace, other: Workspace) => timeOf(one) > timeOf(other)

function mergeMembers(known: WorkspaceMember[], incoming: WorkspaceMember[]): WorkspaceMember[] {
  return incoming.map((member) => {
    const same = known.filter(({ userId, id }) => userId === member.userId || id === member.id)
    const named = same.find(hasRealName)
    return { ...same[0], ...member, name: !hasRealName(member) && named ? named.name : member.name }
  })
}

function hasRealName({ name, userId }: WorkspaceMember) {
  return name.trim() !== '' && name !== userId && name !== `user-${userId}`
}

/** A time that can't be read counts as older than any other. */
const timeOf = ({ updatedAt }: Workspace) => Date.parse(updatedAt) || Number.NEGATIVE_INFINITY
