/*
 * Plays a recorded answer by moving a cursor over its parts; the timeline, the streaming flag and
 * the phase are all computed from the parts before that cursor. Each step measures reasoning, a
 * seek forgets the run, and playing to the end starts the short wait after which the stored copy
 * appears.
 */
import { CONTENT_PART_FIXTURES } from '@api/fixtures/answers'
import { useTimeoutFn } from '@vueuse/core'
import { computed, ref, shallowRef, watch } from 'vue'
import { buildContentTimeline } from '@/content/timeline/contentTimeline'
import type { SegmentDurations } from '@/content/timeline/renderBlocks'
import { useCursorPlayer } from '../replay/useCursorPlayer'
import { storedCopyOf } from './storedCopy'

export type AnswerReplay = ReturnType<typeof useAnswerReplay>

/** How long the service takes to store an answer whose stream has ended. */
const STORING_MS = 300

/** Replays a recorded answer part by part, then replaces it by its stored form. */
export function useAnswerReplay(initialId?: string) {
  // An unknown or absent id falls back to the first fixture, so the list must not be empty.
  const fixture = shallowRef(
    CONTENT_PART_FIXTURES.find(({ id }) => id === initialId) ?? CONTENT_PART_FIXTURES[0]!,
  )
  const total = computed(() => fixture.value.parts.length)
  const isStored = ref(false)
  const segmentDurations = shallowRef<SegmentDurations>(new Map())
  const startedAt = new Map<string, number>()

  const storing = useTimeoutFn(
    () => {
      isStored.value = true
    },
    STORING_MS,
    { immediate: false },
  )
  const player = useCursorPlayer({
    total: () => total.value,
    initialIntervalMs: 30,
    onStep: measureReasoning,
    onSeek: forgetRun,
    onPlayedToEnd: storing.start,
  })

  const consumed = computed(() => fixture.value.parts.slice(0, player.cursor.value))
  const timeline = computed(() => buildContentTimeline(consumed.value))
  const isStreaming = computed(() => !player.isAtEnd.value && !timeline.value.finished)
  const phase = computed(() => {
    if (isStreaming.value) return timeline.value.phase
    // Stored parts have no markers: only a stream can break off.
    const isStream = consumed.value[0]?.type === 'start'
    return isStream && !timeline.value.finished ? 'interrupted' : 'done'
  })
  const storedCopy = computed(() => (isStored.value ? storedCopyOf(fixture.value.parts) : null))

  function forgetRun() {
    // A wait still pending would otherwise mark the new run as stored.
    storing.stop()
    isStored.value = false
    startedAt.clear()
    segmentDurations.value = new Map()
  }

  function measureReasoning() {
    const now = performance.now()
    for (const segment of timeline.value.segments) {
      // A segment is measured once; later steps must not stretch its duration.
      if (segment.kind !== 'reasoning' || segmentDurations.value.has(segment.key)) continue
      const start = startedAt.get(segment.key)
      // The first sighting is kept: seen open at 100 ms and settled at 400 ms, it gets 300. One
      // first seen settled has no start and gets no duration.
      if (!segment.settled) startedAt.set(segment.key, start ?? now)
      else if (start !== undefined)
        segmentDurations.value = new Map(segmentDurations.value).set(segment.key, now - start)
    }
  }

  // Synchronous, so the cursor is back at 0 before the assignment that changed the fixture
  // returns.
  watch(
    fixture,
    () => {
      player.cursor.value = 0
    },
    { flush: 'sync' },
  )

  return { ...player, fixture, total, consumed, timeline, isStreaming, phase, storedCopy, segmentDurations }
}
