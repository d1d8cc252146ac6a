import { companyLogo } from '@/models/catalogue/modelRecords'
import type { Design } from '../frame/design'
import { alternatingTurns } from '../mock-chat/alternatingTurns'

export type HeaderVariantName = 'current' | 'byline' | 'chip' | 'capsule' | 'rule' | 'quiet' | 'meta'

export interface HeaderMeta {
  modelName: string
  provider: string
  iconSrc?: string
  autoModelId?: string
  time: string
  createdAt: string
  failed?: boolean
}

const at = (time: string) => ({ time, createdAt: `2026-07-25T${time}:00` })
const madeBy = (provider: string) => ({ provider, iconSrc: companyLogo(provider) })

const AUTHORS: HeaderMeta[] = [
  { modelName: 'Alder 4', ...madeBy('Halden Labs'), ...at('14:02') },
  { modelName: 'Birch 2.5', ...madeBy('Ostrava AI'), ...at('14:05') },
  {
    modelName: 'Balanced',
    provider: 'Zorvan',
    autoModelId: 'auto-balanced',
    failed: true,
    ...at('14:09'),
  },
]

export const HEADER_DEMO_CONVERSATION = alternatingTurns('turn-', [
  'Where should the selected sidebar folder be kept?',
  'In the address, if a reload or a link should bring it back. Otherwise a stored preference is enough.',
  'It should survive a reload, but links must stay clean.',
  'Then store it on the device, per workspace. Fall back to the first folder when the stored one is gone.',
  'And if two tabs disagree?',
  'The routed model timed out before answering.',
]).map((turn, index) => ({ ...turn, meta: turn.role === 'assistant' ? AUTHORS[(index - 1) / 2] : undefined }))

export const ASSISTANT_HEADER_CANDIDATES: Design<HeaderVariantName>[] = [
  {
    variant: 'byline',
    title: 'A · Inline byline',
    blurb:
      'Everything on one quiet, dot-separated line. The lowest header, but nothing anchors the eye in a long transcript.',
  },
  {
    variant: 'chip',
    title: 'B · Identity chip — in production since 2026-07-26',
    recommended: true,
    blurb:
      'The transcript’s own header: a mark tile, the name, then provider · time. The picked model and the answering model look like the same object, and it is shorter than the old two lines.',
  },
  {
    variant: 'capsule',
    title: 'C · Capsule tag',
    blurb:
      'The attribution is sealed in one capsule, with the time outside. Legible as a unit, but the most chrome of the set.',
  },
  {
    variant: 'rule',
    title: 'D · Editorial rule — shipped 2026-07-25, replaced by B',
    blurb:
      'A hairline runs from the attribution to the time, so each answer reads as a section. Quick exchanges can read as a table.',
  },
  {
    variant: 'quiet',
    title: 'E · Quiet monogram',
    blurb:
      'A small mark and the name; the provider is a tooltip and the time shows on hover. Too quiet where many models answer.',
  },
  {
    variant: 'meta',
    title: 'F · End-aligned meta',
    blurb:
      'The name starts the line, provider and time sit at the end edge. In a wide transcript they drift far from the name.',
  },
]
