import { useIntervalFn } from '@vueuse/core'
import { computed, ref, shallowReactive, watch } from 'vue'
import type { TranscriptMessage } from '@/conversation/transcript-rows/transcriptRows'
import { useTimers } from '../../frame/useTimers'
import { buildTranscriptCorpus, type CorpusKind, countBefore, pageOf, type TranscriptCorpus } from './corpora'
import { ASKED_MODEL, revise, toFixtureMessage } from './fixtureMessage'
import type { Mutation } from './mutations'
import { STREAM_ANSWER_MARKDOWN } from './scripts'

/** The loaded tail of a corpus. */
interface CorpusWindow {
  corpus: TranscriptCorpus
  messages: TranscriptMessage[]
  cursor: string | null
  hasOlder: boolean
  isFetching: boolean
}

const STREAM_TICK_MS = 60

/** A paged history and a stream per corpus. Each result goes to the window that asked for it, shown or not. */
export function useCorpusWindows({ latencyMs }: { latencyMs: () => number }) {
  const now = Date.now()
  const windows = new Map<CorpusKind, CorpusWindow>()
  const timers = useTimers()
  const selected = ref<CorpusKind>('fixture')
  const shown = computed(() => windowOf(selected.value))
  /** With what was appended since. */
  const total = computed(() => {
    const { corpus, messages, cursor, hasOlder } = shown.value
    return messages.length + (hasOlder ? countBefore(corpus, cursor) : 0)
  })

  function windowOf(kind: CorpusKind): CorpusWindow {
    if (!windows.has(kind)) {
      const corpus = buildTranscriptCorpus(kind, now)
      windows.set(
        kind,
        shallowReactive({ corpus, messages: [], cursor: null, hasOlder: true, isFetching: false }),
      )
    }
    return windows.get(kind)!
  }

  function fetchOlder() {
    const target = shown.value
    if (target.isFetching || !target.hasOlder) return
    target.isFetching = true
    timers.after(latencyMs(), () => {
      const page = pageOf(target.corpus, target.cursor)
      target.messages = [...page.messages, ...target.messages]
      target.cursor = page.nextCursor
      target.hasOlder = page.nextCursor !== null
      target.isFetching = false
    })
  }
  watch(shown, ({ messages }) => messages.length === 0 && fetchOlder(), { immediate: true })

  const isLoaded = (kind: CorpusKind) => windowOf(kind).messages.length > 0

  function mutate(kind: CorpusKind, mutation: Mutation) {
    const target = windowOf(kind)
    target.messages = mutation(target.messages, Date.now())
  }

  let stream: { target: CorpusWindow; id: string; length: number } | null = null
  const ticker = useIntervalFn(advanceStream, STREAM_TICK_MS, { immediate: false })

  function startStream() {
    if (stream) return
    const time = Date.now()
    const id = `stream-${time}`
    const answer = toFixtureMessage({ id, role: 'ASSISTANT', content: '', time })
    const target = shown.value
    target.messages = [
      ...target.messages,
      { ...answer, modelName: ASKED_MODEL, status: 'PENDING', isStreaming: true },
    ]
    stream = { target, id, length: 0 }
    ticker.resume()
  }

  function advanceStream() {
    if (!stream) return
    stream.length += 12 + Math.floor(Math.random() * 40)
    const content = STREAM_ANSWER_MARKDOWN.slice(0, stream.length)
    const isDone = content === STREAM_ANSWER_MARKDOWN
    const contentParts = [{ type: 'text-delta' as const, id: 'answer', text: content }]
    changeStreamed({ content, contentParts, status: isDone ? 'COMPLETED' : 'PENDING' })
    if (isDone) stopStream()
  }

  function stopStream() {
    changeStreamed({ isStreaming: false })
    ticker.pause()
    stream = null
  }

  function changeStreamed(change: Partial<TranscriptMessage>) {
    if (!stream) return
    const { target, id } = stream
    target.messages = target.messages.map((message) =>
      message.id === id ? revise(message, change) : message,
    )
  }

  return {
    selected,
    shown,
    total,
    fetchOlder,
    isLoaded,
    mutate,
    startStream,
    stopStream,
    isStreaming: ticker.isActive,
  }
}
