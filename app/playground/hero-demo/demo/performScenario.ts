/*
 * Performs a scenario as a generator that changes a stage and yields how long to wait before it is
 * resumed. Nested generators play the single beats, and `yield*` hands their pauses up to the
 * caller, which owns the timer. A run cut short does not tidy up, so the caller has to clear the
 * typing names, the draft and the rows itself.
 */
import { type Beat, createDemoRows } from './demoRows'
import {
  type AssistantRow,
  type DemoBeat,
  type DemoRow,
  type DemoScenario,
  resolveDemoPacing,
} from './scenario'

export interface DemoStage {
  /** Adds a row, or replaces the one with its key. */
  put: (row: DemoRow) => void
  setTyping: (names: string[]) => void
  setDraft: (text: string) => void
  ghostType: () => boolean
}

/** Yields pauses in milliseconds. The run ends when the caller stops iterating. */
type Steps<Result = void> = Generator<number, Result>

const GHOST_TYPING = { totalMs: 1700, fastestMs: 8, slowestMs: 26, sendPauseMs: 260 }

export function* performScenario(scenario: DemoScenario, run: number, stage: DemoStage): Steps {
  const pacing = resolveDemoPacing(scenario)
  const rows = createDemoRows(scenario, run)

  function* showTyping(who: string, ms: number): Steps {
    stage.setTyping([rows.member(who).name])
    yield ms
    stage.setTyping([])
  }

  function* ghostType(text: string): Steps {
    const { totalMs, fastestMs, slowestMs, sendPauseMs } = GHOST_TYPING
    // Aims at 1700 ms for the whole text, within limits: 10 characters would get 170 ms each and
    // are held to 26, 100 get 17, and 1000 would get 1.7 and are raised to 8.
    const delay = Math.max(fastestMs, Math.min(slowestMs, totalMs / text.length))
    let typed = ''
    for (const character of text) {
      yield delay
      typed += character
      stage.setDraft(typed)
    }
    yield sendPauseMs
    stage.setDraft('')
  }

  function* say(beat: Beat<'say'>, index: number): Steps {
    const row = rows.user(beat, index)
    if (beat.typingMs) yield* showTyping(beat.who, beat.typingMs)
    if (beat.who === scenario.viewer) {
      if (stage.ghostType()) yield* ghostType(beat.text)
      stage.put({ ...row, status: 'PENDING' })
      yield pacing.ackMs
    }
    // For the visitor this has the key of the pending row and replaces it; for the others it is
    // the first sight of the message.
    stage.put(row)
  }

  function* answer(beat: Beat<'answer'>, index: number): Steps {
    // The newest version of the row. Each change copies it, so a row already on the stage is not
    // altered.
    let row = rows.emptyAnswer(beat, index)
    function update(changes: Partial<AssistantRow>) {
      row = { ...row, ...changes }
      stage.put(row)
    }
    // The timeline caches by list identity, so every part makes a new list.
    const append = (part: AssistantRow['parts'][number]) => update({ parts: [...row.parts, part] })

    // The pauses go up to the caller, while the elapsed time returns to `answer` as the value of
    // `yield*`.
    function* stream(kind: 'reasoning' | 'text', id: string, text: string): Steps<number> {
      const startedAt = Date.now()
      append({ type: `${kind}-start`, id })
      for (const chunk of splitWordChunks(text, pacing[`${kind}ChunkWords`])) {
        yield pacing[`${kind}ChunkMs`]
        append({ type: `${kind}-delta`, id, text: chunk })
      }
      append({ type: `${kind}-end`, id })
      return Date.now() - startedAt
    }

    stage.put(row)
    yield pacing.preAnswerMs
    if (beat.reasoning) {
      const elapsed = yield* stream('reasoning', `r${index}`, beat.reasoning)
      // The map's key must be the id that the stream was given.
      update({ durations: new Map([[`r${index}`, elapsed]]) })
      yield pacing.foldMs
    }
    yield* stream('text', `t${index}`, beat.text)
    update({ parts: [...row.parts, { type: 'finish' }], streaming: false })
    yield pacing.readHoldMs
  }

  function* play(beat: DemoBeat, index: number): Steps {
    if (beat.kind === 'wait') yield beat.ms
    else if (beat.kind === 'typing') yield* showTyping(beat.who, beat.ms)
    else if (beat.kind === 'join') stage.put(rows.presence(beat, index))
    else if (beat.kind === 'say') yield* say(beat, index)
    else yield* answer(beat, index)
  }

  yield pacing.leadInMs
  for (const [index, beat] of scenario.beats.entries()) yield* play(beat, index)
  yield pacing.endHoldMs
}

/** Not split at spaces, since Japanese has none. */
function splitWordChunks(text: string, wordsPerChunk: number): string[] {
  const chunks: string[] = []
  let chunk = ''
  let words = 0
  for (const { segment, isWordLike } of new Intl.Segmenter(undefined, { granularity: 'word' }).segment(
    text,
  )) {
    // A chunk closes only when a further word begins, so spaces and punctuation stay with the word
    // before. With two words per chunk, `one two, three` becomes `one two, ` and `three`. The
    // check of `chunk` keeps the very first word from pushing an empty one.
    if (isWordLike && words++ % wordsPerChunk === 0 && chunk) {
      chunks.push(chunk)
      chunk = ''
    }
    chunk += segment
  }
  // The loop never closes the last chunk. An empty text gives one empty chunk.
  return [...chunks, chunk]
}
