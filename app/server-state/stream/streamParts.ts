import type { StreamPart } from '@api/content'
import { hashText } from '@/foundation/runtime/hashText'
import { memoizeByObject } from '@/foundation/runtime/memoizeByObject'
import { mergeContentParts } from '../messages/mergeContentParts'
import { validateStreamPart } from '../realtime/eventValidators'

/** The stored parts of an answer that is still streaming. */
export interface RestStreamView {
  parts: StreamPart[]
  content: string
  revision: string
}

export function joinTextDeltas(parts: readonly StreamPart[]): string {
  return parts.map(deltaText).join('')
}

export function deltaText({ type, text }: StreamPart): string {
  return type === 'text-delta' && typeof text === 'string' ? text : ''
}

export function normaliseStreamBuffer(buffer: readonly unknown[]): StreamPart[] {
  return (
    mergeContentParts(
      [],
      buffer.map(validateStreamPart).filter((part) => part !== null),
    ) ?? []
  )
}

export function hashStreamParts(parts: readonly object[]): string {
  let hash = hashText('')
  for (const part of parts) hash = hashText(JSON.stringify(part), hash)
  return `rest:${parts.length}:${hash}`
}

export const restStreamView = memoizeByObject((buffer: readonly unknown[]): RestStreamView => {
  const parts = normaliseStreamBuffer(buffer)
  return { parts, content: joinTextDeltas(parts), revision: hashStreamParts(parts) }
})

export const overlayRevision = memoizeByObject(hashStreamParts)
