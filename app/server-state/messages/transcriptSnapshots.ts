import { onUserDeparture } from '@/session/state/userDeparture'
import { onConversationForgotten } from '../removal/forgotten'

/** Scroll position and row heights of a conversation that was left. */
export interface TranscriptThreadState {
  conversationId: string
  state: {
    threadKey: string
    measurementKey: string
    outerAnchor:
      | { type: 'bottom'; distanceFromBottomPx: number }
      | { type: 'item'; itemKey: string; offsetWithinItemPx: number }
    itemHeights: Record<string, number>
    /** Block heights of long answers, by row key. */
    markdownStates: Record<string, number[]>
  }
  viewportHeight: number
  measurementKey: string
  /** Saved heights are only valid for the same row revision. */
  rowRevisions: Record<string, string>
  savedAt: number
}

const MOST_SNAPSHOTS = 50

const snapshots = new Map<string, { state: TranscriptThreadState; token: number }>()
let lastToken = 0
let viewportWidth = 0

export function getTranscriptSnapshot(conversationId: string): TranscriptThreadState | null {
  return snapshots.get(conversationId)?.state ?? null
}

/** Take one when a transcript opens. Snapshots with an older token are ignored. */
export function transcriptSnapshotToken(_conversationId: string): number {
  return ++lastToken
}

export function saveTranscriptSnapshot(
  conversationId: string,
  state: TranscriptThreadState,
  token: number = ++lastToken,
) {
  if ((snapshots.get(conversationId)?.token ?? 0) > token) return
  snapshots.delete(conversationId)
  snapshots.set(conversationId, { state, token })
  if (snapshots.size > MOST_SNAPSHOTS) snapshots.delete(snapshots.keys().next().value!)
}

export function getTranscriptViewportWidth(): number {
  return viewportWidth
}

export function setTranscriptViewportWidth(width: number) {
  viewportWidth = width
}

onConversationForgotten((conversationId) => snapshots.delete(conversationId))
onUserDeparture(() => snapshots.clear())
