import { isClientError } from '@api/ClientError'
import type { SendSnapshot } from './sendSnapshot'

/**
 * Removes deleted Brains, folders and files from the message after the server refused it, so that a retry
 * can succeed.
 */
export async function withoutDeleted(snapshot: SendSnapshot, refusal: unknown): Promise<SendSnapshot> {
  const codes = isClientError(refusal) ? [refusal.code, refusal.message] : []
  if (codes.includes('BRAIN_NOT_FOUND')) return { ...snapshot, brainId: null }
  if (codes.includes('FOLDER_NOT_FOUND')) return { ...snapshot, folderId: null }
  if (!codes.includes('ATTACHMENT_NOT_FOUND')) return snapshot
  // The error doesn't name the file, so each is checked.
  const deleted = await Promise.all(snapshot.attachments.map(({ url }) => isDeleted(url)))
  const attachments = snapshot.attachments.filter((_, index) => !deleted[index])
  return { ...snapshot, attachments, attachmentIds: attachments.map(({ id }) => id) }
}

const isDeleted = (url: string) =>
  fetch(url, { method: 'HEAD', cache: 'no-store' }).then(
    ({ status }) => status === 404 || status === 410,
    () => false,
  )
