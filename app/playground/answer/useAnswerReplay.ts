import type { ContentPart, StreamPart } from '@api/content'
import { CONTENT_PART_FIXTURES } from '@api/fixtures/answers'
import { toStoredParts } from '@api/fixtures/storedParts'
import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { buildContentTimeline, extractReasoningOverlay } from '@/content/timeline/contentTimeline'

/** How long the service takes to store an answer whose stream has ended. */
const STORING_MS = 300

/** Lets a recorded answer arrive part by part, and stores it at the end as the service does. */
export function useAnswerReplay(initialId?: string) {
  const fixture = shallowRef(
    CONTENT_PART_FIXTURES.find(({ id }) => id === initialId) ?? CONTENT_PART_FIXTURES[0]!,
  )
  const cursor = ref(0)
  const intervalMs = ref(30)
  const isPlaying = ref(false)
  const isStored = ref(false)
  const segmentDurations = shallowRef<ReadonlyMap<string, number>>(new Map())
  const startedAt = new Map<string, number>()
  let timer: ReturnType<typeof setTimeout> | undefined

  const total = computed(() => fixture.value.parts.length)
  const received = computed(() => fixture.value.parts.slice(0, cursor.value))
  const timeline = computed(() => buildContentTimeline(received.value))
  const isStreaming = computed(() => cursor.value < total.value)
  const overlay = computed(() => extractReasoningOverlay(fixture.value.parts))
  const stored = computed(() => toStoredParts(fixture.value.parts).filter(({ type }) => type !== 'reasoning'))
  const parts = computed<readonly (ContentPart | StreamPart)[]>(() =>
    isStored.value ? stored.value : received.value,
  )

  function seek(target: number) {
    isPlaying.value = false
    clearTimeout(timer)
    startedAt.clear()
    segmentDurations.value = new Map()
    cursor.value = target
    isStored.value = false
  }

  function play() {
    if (!isStreaming.value) seek(0)
    isPlaying.value = true
    step()
  }

  function step() {
    clearTimeout(timer)
    if (isStreaming.value) {
      cursor.value++
      measureReasoning()
      timer = setTimeout(step, intervalMs.value)
      return
    }
    isPlaying.value = false
    timer = setTimeout(() => {
      isStored.value = true
    }, STORING_MS)
  }

  function pause() {
    isPlaying.value = false
    clearTimeout(timer)
  }

  function measureReasoning() {
    const now = performance.now()
    for (const segment of timeline.value.segments) {
      if (segment.kind !== 'reasoning' || segmentDurations.value.has(segment.key)) continue
      const start = startedAt.get(segment.key)
      if (!segment.settled) startedAt.set(segment.key, start ?? now)
      else if (start !== undefined)
        segmentDurations.value = new Map(segmentDurations.value).set(segment.key, now - start)
    }
  }

  watch(fixture, () => seek(0))
  onScopeDispose(pause)

  return {
    fixture,
    cursor,
    total,
    intervalMs,
    isPlaying,
    isStreaming,
    isStored,
    parts,
    overlay,
    phase: computed(() => timeline.value.phase),
    unknownPartTypes: computed(() => timeline.value.unknownPartTypes),
    segmentDurations,
    seek,
    play,
    pause,
  }
}
