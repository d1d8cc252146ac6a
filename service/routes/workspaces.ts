import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import { operations } from '../../api/operations'
import type { Invitation, Workspace } from '../../api/records'
import { checkEmailAddress, checkName, checkOneOf, checkShape, checkTexts, ifGiven } from '../checkInput'
import { mailLink } from '../mailLink'
import { findUidByEmail, findVerifiedProfile, requireVerified } from '../people'
import { afterResponse, route, ServiceError, type Services, type ServiceUser } from '../route'
import type { Store } from '../store'
import {
  addMember,
  addWorkspace,
  memberIds,
  readWorkspace,
  requireManager,
  requireMember,
  requireOwner,
  tellMembersUpdated,
  touchWorkspace,
  workspaceIds,
} from '../workspaces'

interface InvitationRow extends Invitation {
  inviterId: string
}

const INVITATIONS = `invitations.*, workspaces.name AS workspaceName, coalesce("user".name, '') AS inviterName
  FROM invitations JOIN workspaces ON workspaces.id = workspaceId LEFT JOIN "user" ON "user".uid = inviterId`

const INVITATION_MESSAGE = z.string().max(2_000).default('')

export const routes = [
  route(operations.getAllWorkspaces, ({ store, user }) =>
    workspaceIds(store, user.uid).map((id) => readWorkspace(store, id)),
  ),
  route(operations.getWorkspaceById, ({ store, user, params }) =>
    requireMember(store, params.workspaceId, user.uid),
  ),
  route(operations.getWorkspacePreview, ({ store, user, params: { workspaceId } }) => {
    const invited = store.one(
      `SELECT id FROM invitations WHERE workspaceId = ? AND lower(toEmail) = lower(?) AND status = 'PENDING'`,
      workspaceId,
      user.email,
    )
    if (invited) requireVerified(store, user.uid)
    const workspace = invited
      ? readWorkspace(store, workspaceId)
      : requireMember(store, workspaceId, user.uid)
    const { name, enabled, members, whiteList, creditUsage } = workspace
    return { name, enabled, members, whiteList, creditUsage }
  }),
  route(operations.createWorkspace, ({ user, body, ...services }) => {
    const id = addWorkspace(services.store, { ownerId: user.uid, name: checkName(body.workspaceName) })
    tellMembersUpdated(services, id)
    return readWorkspace(services.store, id)
  }),
  route(operations.updateWorkspace, ({ user, params: { workspaceId }, body, ...services }) => {
    const { store, realtime } = services
    requireManager(store, workspaceId, user.uid)
    store.update('workspaces', workspaceId, {
      name: ifGiven(body.name, checkName),
      enabled: ifGiven(body.enabled, Number),
      whiteList: ifGiven(body.whiteList, (ids) => JSON.stringify(checkTexts(ids))),
      creditUsage: ifGiven(body.creditUsage, (policy) =>
        checkOneOf(policy, 'OWNER_CREDIT', 'INDIVIDUAL_CREDIT'),
      ),
    })
    touchWorkspace(store, workspaceId)
    const workspace = readWorkspace(store, workspaceId)
    realtime.tell(memberIds(store, workspaceId), 'workspace:updated', workspace)
    return workspace
  }),
  route(operations.deleteWorkspace, async ({ store, realtime, answers, user, params: { workspaceId } }) => {
    requireOwner(store, workspaceId, user.uid)
    const busy = store.all<{ id: string }>(
      `SELECT id FROM conversations WHERE workspaceId = ? AND status != 'IDLE'`,
      workspaceId,
    )
    await Promise.all(busy.map(({ id }) => answers.get(id)?.stop()))
    const members = memberIds(store, workspaceId)
    store.run('DELETE FROM workspaces WHERE id = ?', workspaceId)
    realtime.closeConversations(members)
    afterResponse(store, () => realtime.tell(members, 'workspace:deleted', { workspaceId }))
  }),

  route(operations.leaveWorkspace, ({ user, params: { workspaceId }, ...services }) => {
    const workspace = requireMember(services.store, workspaceId, user.uid)
    if (workspace.ownerId === user.uid) throw new ServiceError(409, 'OWNER_CANNOT_LEAVE')
    removeMembers(services, workspace, [user.uid])
  }),
  route(operations.changeMemberRole, ({ user, params: { workspaceId }, body, ...services }) => {
    const { ownerId } = requireOwner(services.store, workspaceId, user.uid)
    const role = checkOneOf(body.role, 'ADMIN', 'MEMBER')
    if (body.targetUserId === ownerId) throw new ServiceError(409, 'OWNER_ROLE_IS_FIXED')
    const sql = 'UPDATE members SET role = ? WHERE workspaceId = ? AND userId = ?'
    if (!services.store.run(sql, role, workspaceId, body.targetUserId)) {
      throw new ServiceError(404, 'MEMBER_NOT_FOUND')
    }
    tellMembersUpdated(services, workspaceId)
  }),
  route(operations.removeWorkspaceMembers, ({ user, params: { workspaceId }, body, ...services }) => {
    const workspace = requireManager(services.store, workspaceId, user.uid)
    const ids = checkTexts(body.memberIds)
    const removed = workspace.members.filter((member) => ids.includes(member.id))
    if (removed.some((member) => member.userId === workspace.ownerId)) {
      throw new ServiceError(409, 'OWNER_CANNOT_LEAVE')
    }
    removeMembers(
      services,
      workspace,
      removed.map((member) => member.userId),
    )
    return readWorkspace(services.store, workspaceId)
  }),

  route(operations.getAllInvitations, ({ store, user, params: { workspaceId } }) => {
    requireManager(store, workspaceId, user.uid)
    const rows = store.all<InvitationRow>(
      `SELECT ${INVITATIONS} WHERE workspaceId = ? ORDER BY invitations.createdAt DESC`,
      workspaceId,
    )
    // Only the invited person gets the token.
    return rows.map((row) => ({ ...toInvitation(row), token: '' }))
  }),
  route(operations.getMyInvitations, ({ store, user }) => {
    requireVerified(store, user.uid)
    return store
      .all<InvitationRow>(
        `SELECT ${INVITATIONS} WHERE lower(toEmail) = lower(?) ORDER BY invitations.createdAt DESC`,
        user.email,
      )
      .map(toInvitation)
  }),
  route(operations.issueInvitation, ({ user, body, request, ...services }) => {
    const { store, realtime, outbox } = services
    const workspace = requireManager(store, body.workspaceId, user.uid)
    const email = checkEmailAddress(body.email)
    const description = checkShape(body.description, INVITATION_MESSAGE)
    const uid = findUidByEmail(store, email)
    if (workspace.members.some((member) => member.userId === uid)) {
      throw new ServiceError(409, 'ALREADY_A_MEMBER')
    }
    const open = store.one(
      `SELECT id FROM invitations WHERE workspaceId = ? AND lower(toEmail) = lower(?) AND status = 'PENDING'`,
      workspace.id,
      email,
    )
    if (open) throw new ServiceError(409, 'ALREADY_INVITED')
    const invitationId = randomUUID()
    store.insert('invitations', {
      id: invitationId,
      token: randomUUID(),
      status: 'PENDING',
      workspaceId: workspace.id,
      inviterId: user.uid,
      toEmail: email,
      description,
      createdAt: new Date().toISOString(),
    })
    // So that the list of sent invitations follows in other windows.
    const change = { invitationId, workspaceId: workspace.id, status: 'PENDING' }
    realtime.tell(memberIds(store, workspace.id), 'workspace:invitation_status_changed', change)
    const invitee = findVerifiedProfile(store, email)
    const mail = {
      to: email,
      kind: 'invitation',
      text: `${user.name} invites you to ${workspace.name}.\n${description}`,
      link: mailLink(services, request, `/invitation?id=${invitationId}`, invitee?.locale),
    } as const
    store.afterCommit(() => outbox.send(mail))
    if (invitee)
      realtime.tell([invitee.uid], 'workspace:invited', { invitationId, workspaceId: workspace.id })
  }),
  route(operations.cancelInvitation, ({ user, params, ...services }) => {
    const invitation = findInvitation(services.store, 'id', params.invitationId)
    requireManager(services.store, invitation.workspaceId, user.uid)
    settleInvitation(services, invitation, 'CANCELLED')
  }),
  route(operations.acceptInvitation, ({ user, body, ...services }) => {
    const invitation = findOwnInvitation(services.store, body.token, user)
    settleInvitation(services, invitation, 'ACCEPTED')
    if (!memberIds(services.store, invitation.workspaceId).includes(user.uid)) {
      addMember(services.store, invitation.workspaceId, user.uid, 'MEMBER')
      tellMembersUpdated(services, invitation.workspaceId)
    }
  }),
  route(operations.rejectInvitation, ({ user, body, ...services }) =>
    settleInvitation(services, findOwnInvitation(services.store, body.token, user), 'REJECTED'),
  ),
]

function removeMembers({ store, realtime }: Services, { id: workspaceId }: Workspace, uids: string[]) {
  for (const uid of uids) {
    store.run('DELETE FROM members WHERE workspaceId = ? AND userId = ?', workspaceId, uid)
  }
  touchWorkspace(store, workspaceId)
  realtime.closeConversations(uids)
  const remaining = memberIds(store, workspaceId)
  afterResponse(store, () => {
    realtime.tell(uids, 'workspace:access_revoked', { workspaceId })
    realtime.tell(remaining, 'workspace:members_updated', { workspaceId })
  })
}

function settleInvitation({ store, realtime }: Services, invitation: InvitationRow, status: string) {
  const { id, workspaceId, toEmail } = invitation
  if (invitation.status !== 'PENDING') throw new ServiceError(409, 'INVITATION_NOT_PENDING')
  store.update('invitations', id, { status })
  const invitee = findVerifiedProfile(store, toEmail)
  realtime.tell(
    [...memberIds(store, workspaceId), ...(invitee ? [invitee.uid] : [])],
    'workspace:invitation_status_changed',
    { invitationId: id, workspaceId, status },
  )
}

function findInvitation(store: Store, column: 'id' | 'token', value: string) {
  const row = store.one<InvitationRow>(`SELECT ${INVITATIONS} WHERE invitations.${column} = ?`, value)
  if (!row) throw new ServiceError(404, 'INVITATION_NOT_FOUND')
  return row
}

function findOwnInvitation(store: Store, token: string, { uid, email }: ServiceUser) {
  requireVerified(store, uid)
  const row = findInvitation(store, 'token', String(token))
  if (row.toEmail.toLowerCase() !== email.toLowerCase()) throw new ServiceError(404, 'INVITATION_NOT_FOUND')
  return row
}

const toInvitation = (row: InvitationRow): Invitation => ({
  id: row.id,
  token: row.token,
  status: row.status,
  workspaceId: row.workspaceId,
  workspaceName: row.workspaceName,
  inviterName: row.inviterName,
  toEmail: row.toEmail,
})
