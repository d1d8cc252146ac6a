import type { Brain } from '@api/records'

export const FILLED_BRAIN: Brain = {
  id: '7c1f3b52-9a64-4d0e-8b21-5e6f0a9c4d17',
  workspaceId: '00000000-0000-4000-8000-000000000000',
  name: 'Product knowledge',
  description: 'Specs, decisions, and the reasoning behind them.',
  digest: null,
  entryCount: 42,
  status: 'ACTIVE',
  createdAt: '2026-07-01T09:00:00.000Z',
  updatedAt: '2026-08-01T09:00:00.000Z',
}

export const EMPTY_BRAIN: Brain = {
  ...FILLED_BRAIN,
  id: '2e8d6a40-1b75-4c93-a6f8-3d0b7c5e9f21',
  name: 'Launch notes',
  description: 'Nothing has been saved to this one yet.',
  entryCount: 0,
}
