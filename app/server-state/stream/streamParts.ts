import type { StreamPart } from '@api/content'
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

/** 32-bit FNV-1a of the parts' JSON. */
export function hashStreamParts(parts: readonly object[]): string {
  let hash = 2166136261
  for (const part of parts) {
    const text = JSON.stringify(part)
    for (let index = 0; index < text.length; index++) {
      hash = Math.imul(hash ^ text.charCodeAt(index), 16777619)
    }
  }
  return `rest:${parts.length}:${hash >>> 0}`
}

export const restStreamView = memoizeByObject((buffer: readonly unknown[]): RestStreamView => {
  const parts = normaliseStreamBuffer(buffer)
  return { parts, content: joinTextDeltas(parts), revision: hashStreamParts(parts) }
})

export const overlayRevision = memoizeByObject(hashStreamParts)
