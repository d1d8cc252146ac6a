import type { StreamPart } from '@api/content'
import { beforeEach, describe, expect, test } from 'vitest'
import { answer } from '../testing/records'
import { hashStreamParts, joinTextDeltas } from './streamParts'
import { type ConversationStreamRuntime, createConversationStreamRuntime } from './streamRuntime'

const conversationId = 'conversation'
const text = (seq: number, content = `${seq} `): StreamPart => ({ type: 'text-delta', seq, text: content })
const log = Array.from({ length: 40 }, (_, seq) => text(seq))
const whole = log.map((part) => part.text).join('')
const pending = (activeStreamBuffer?: StreamPart[]) =>
  answer({ status: 'PENDING', content: '', contentParts: [], activeStreamBuffer })

let streams: ConversationStreamRuntime
beforeEach(() => {
  streams = createConversationStreamRuntime({
    extractReasoning: (parts) =>
      parts
        .filter(({ type }) => type === 'reasoning-delta')
        .map(({ text }) => ({ key: 'r', text: String(text), beforeNonReasoningIndex: 0 })),
  })
})

const chunk = (part: StreamPart, aiMessageId = 'answer') =>
  streams.consume({ kind: 'chunk', conversationId, aiMessageId, part })
const end = (buffer: StreamPart[], aiMessageId = 'answer') =>
  streams.consume({ kind: 'ended', conversationId, aiMessageId, buffer })
const fail = () =>
  streams.consume({
    kind: 'error',
    conversationId,
    aiMessageId: 'answer',
    trackingId: 't',
    message: 'Out of stars',
    httpStatus: 402,
  })
const shown = (message = pending()) => streams.present([message])[0]!

describe('the text comes out whole', () => {
  const shuffled = log.toSorted((a, b) => ((a.seq * 17) % 40) - ((b.seq * 17) % 40))

  test.each<[string, StreamPart[], StreamPart[] | undefined]>([
    ['in order', log, undefined],
    ['shuffled and repeated', [...shuffled, ...shuffled.slice(0, 9)], undefined],
    ['after a reload, with the beginning from the history', log.slice(12), log.slice(0, 20)],
    ['after a reload without an overlap', log.slice(20), log.slice(0, 20)],
    ['with a hole that the history fills', [...log.slice(0, 8), ...log.slice(30)], log.slice(5, 33)],
    ['with a history that is ahead', log.slice(4, 10), log],
  ])('%s', (_, chunks, buffer) => {
    for (const part of chunks) chunk(part)
    const message = shown(pending(buffer))
    expect(message).toMatchObject({ content: whole, isStreaming: true })
    expect((message as ReturnType<typeof pending>).activeStreamBuffer?.map(({ seq }) => seq)).toEqual(
      log.map(({ seq }) => seq),
    )
  })

  test('the final list replaces what came, and nothing late changes it', () => {
    chunk(text(3, 'wrong'))
    end(log)
    chunk(text(99))
    expect(shown()).toMatchObject({ content: whole, isStreaming: false })
  })
})

describe('nothing shows behind a gap', () => {
  const until = (end: number) => joinTextDeltas(log.slice(0, end))

  test('until the history fills it', () => {
    for (const part of [...log.slice(0, 5), ...log.slice(20)]) chunk(part)
    expect(shown().content).toBe(until(5))
    expect(shown(pending(log.slice(0, 10))).content).toBe(until(10))
    expect(shown(pending(log.slice(0, 20))).content).toBe(whole)
  })

  test('unless the history, read after the last one, lacks the same parts', () => {
    const kept = log.filter(({ seq }) => seq !== 7 && seq !== 30)
    for (const part of kept) chunk(part)
    expect(shown(pending(kept.slice(0, 20))).content).toBe(until(30).replace('7 ', ''))
    streams.closeGap('answer', 8)
    expect(shown().content).toBe(until(7))
    streams.closeGap('answer', 31)
    expect(shown().content).toBe(joinTextDeltas(kept))
  })
})

test('what a screen holds does not change under it', () => {
  chunk(text(0))
  const first = shown()
  chunk(text(1))
  expect(first.content).toBe('0 ')
  expect((first as ReturnType<typeof pending>).activeStreamBuffer).toHaveLength(1)
  const finished = answer({ id: 'other' })
  expect(streams.present([finished])[0]).toBe(streams.present([finished])[0])
})

test('an answer that broke off keeps its text and says why, also after its end', () => {
  chunk(text(0, 'Because'))
  fail()
  const broken = {
    content: 'Because',
    isStreaming: false,
    streamError: { message: 'Out of stars', httpStatus: 402 },
  }
  expect(shown()).toMatchObject(broken)
  chunk(text(1))
  end([text(0, 'Because')])
  expect(shown()).toMatchObject(broken)
})

describe('an idle report', () => {
  test('closes the answers before it', () => {
    chunk(text(0))
    expect(streams.quiesceForIdle(conversationId)).toEqual({
      settlementCandidates: new Set(['answer']),
      hasNewerGeneration: false,
    })
    expect(shown().isStreaming).toBe(false)
  })

  test.each([
    ['chunks of the next answer', () => chunk(text(0), 'next')],
    ['a busy report', () => streams.markActive(conversationId)],
  ])('that %s have overtaken is about the answer before', (_, begin) => {
    end(log)
    begin()
    expect(streams.quiesceForIdle(conversationId)).toEqual({
      settlementCandidates: new Set(['answer']),
      hasNewerGeneration: true,
    })
    chunk(text(1), 'next')
    expect(shown(answer({ id: 'next', status: 'PENDING' })).isStreaming).toBe(true)
  })
})

test('the reasoning of a settled answer stays until the answer is forgotten', () => {
  end([{ type: 'reasoning-delta', seq: 0, text: 'Hm' }, text(1)])
  streams.settleMessages(conversationId, ['answer'])
  expect(shown(answer())).toMatchObject({
    isStreaming: false,
    reasoningOverlay: [{ text: 'Hm' }],
    streamRevision: expect.stringMatching(/^settled:rest:1:\d+$/),
  })
  streams.forgetMessages('other', ['answer'])
  expect(shown(answer()).reasoningOverlay).toBeDefined()
  streams.forgetMessages(conversationId, ['answer'])
  expect(shown(answer()).reasoningOverlay).toBeUndefined()
})

test('an answer that is set aside comes back with its reasoning and its error', () => {
  const reasoning = { type: 'reasoning-delta', seq: 0, text: 'Hm' }
  chunk(reasoning)
  fail()
  const before = shown(answer())
  const bringBack = streams.setAside(conversationId, 'answer')
  expect(shown()).toMatchObject({ content: '', streamError: null })
  bringBack()
  expect(shown(answer())).toMatchObject({
    streamError: before.streamError,
    reasoningOverlay: [{ text: 'Hm' }],
  })
})

test('a user sees nothing of the user before', () => {
  streams.setOwner('sara')
  chunk(text(0))
  fail()
  streams.setOwner('omid')
  expect(shown()).toMatchObject({ content: '', streamError: null })
  expect(streams.errors.size).toBe(0)
})

test('only the newest 128 answers are held', () => {
  for (let index = 0; index < 129; index++) chunk(text(0), `answer-${index}`)
  chunk(text(1), 'answer-1')
  chunk(text(0), 'answer-129')
  const held = (id: string) => shown(answer({ id, status: 'PENDING', content: '' })).content !== ''
  expect([0, 1, 2, 129].map((index) => held(`answer-${index}`))).toEqual([false, true, false, true])
})

test('the revision tells what must be drawn again', () => {
  expect(hashStreamParts([text(0, 'abc')])).toBe('rest:1:3768605289')
  expect(hashStreamParts([text(0, 'a'), text(1, 'b')])).toBe('rest:2:1080160955')
  expect(shown(pending([])).streamRevision).toBe('rest:empty')
  expect(shown(pending([{ type: '', seq: 0 }])).streamRevision).toBe('rest:0:2166136261')
  expect(shown().streamRevision).toBeUndefined()
  chunk(text(0))
  expect(shown().streamRevision).toBe('live:1:1')
})
