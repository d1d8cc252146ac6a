import { randomUUID } from 'node:crypto'
import { ServiceError } from './route'
import type { Store } from './store'

export type LaboratoryKind = 'council' | 'research'

export const findLaboratory = (store: Store, ownerId: string, kind: LaboratoryKind) =>
  store.one<{ id: string }>('SELECT id FROM laboratories WHERE ownerId = ? AND kind = ?', ownerId, kind)?.id

export function requireLaboratory(store: Store, ownerId: string, kind: LaboratoryKind) {
  const id = findLaboratory(store, ownerId, kind)
  if (!id) throw new ServiceError(404, 'LABORATORY_NOT_INITIALIZED')
  return id
}

export function openLaboratory(store: Store, ownerId: string, kind: LaboratoryKind) {
  const known = findLaboratory(store, ownerId, kind)
  if (known) return known
  const id = randomUUID()
  store.insert('laboratories', { id, ownerId, kind })
  return id
}
