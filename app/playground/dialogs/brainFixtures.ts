/*
 * Two sample Brain records, one with entries and one without.
 */
import type { Brain } from '@api/records'

export const FILLED_BRAIN: Brain = {
  id: 'brain-filled',
  workspaceId: '00000000-0000-4000-8000-000000000000',
  name: 'Product knowledge',
  description: 'Specs, decisions, and the reasoning behind them.',
  digest: null,
  entryCount: 42,
  status: 'ACTIVE',
  createdAt: '2026-07-01T09:00:00.000Z',
  updatedAt: '2026-08-01T09:00:00.000Z',
}

/**
 * Workspace, status, timestamps and the null digest come from the filled one, so edits there show
 * here too.
 */
export const EMPTY_BRAIN: Brain = {
  ...FILLED_BRAIN,
  id: 'brain-empty',
  name: 'Launch notes',
  description: 'Nothing has been saved to this one yet.',
  entryCount: 0,
}
