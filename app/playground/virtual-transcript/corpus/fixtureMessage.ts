import type { TranscriptMessage } from '@/conversation/transcript-rows/transcriptRows'

type FixtureInput = Pick<TranscriptMessage, 'id' | 'role' | 'content'> &
  Partial<Pick<TranscriptMessage, 'askFrom' | 'contentParts'>> & { time: number }

export const FIXTURE_USER = { userId: '5b0f6c1e-7a42-4d0b-9c55-3e8a1f27d904', userName: 'Sara' }
export const ASKED_MODEL = 'alder-4'
const MODELS = ['alder-4', 'birch-2.5', 'AUTO', 'cedar-pro']

export function toFixtureMessage({
  time,
  askFrom = null,
  contentParts = [],
  ...own
}: FixtureInput): TranscriptMessage {
  const isUser = own.role === 'USER'
  return {
    ...own,
    ...(isUser ? FIXTURE_USER : { modelName: pickFixtureModel(own.id) }),
    createdAt: new Date(time).toISOString(),
    askFrom,
    status: 'COMPLETED',
    contentParts,
    reactions: [],
    isStreaming: false,
    revision: '0',
  }
}

export function revise(message: TranscriptMessage, change: Partial<TranscriptMessage>): TranscriptMessage {
  return { ...message, ...change, revision: String(Number(message.revision) + 1) }
}

function pickFixtureModel(id: string): string {
  let hash = 0
  for (let index = 0; index < id.length; index++) hash = (hash * 31 + id.charCodeAt(index)) | 0
  return MODELS[Math.abs(hash) % MODELS.length]!
}
