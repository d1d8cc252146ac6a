import type { ContentPart } from '@api/content'
import { describe, expect, test } from 'vitest'
import { answer, minute, permutations, question } from '../testing/records'
import { mergeContentParts } from './mergeContentParts'
import { mergeMessageCopies } from './mergeMessages'

const file: ContentPart = { type: 'file', data: 'https://files/a.pdf', filename: 'a.pdf' }
const merge = (copies: ReturnType<typeof question | typeof answer>[]) =>
  copies.reduce<ReturnType<typeof mergeMessageCopies> | undefined>(mergeMessageCopies, undefined)

describe('copies of one message', () => {
  test('event, response and refetch end in the same text, status and attachments in every order', () => {
    const event = answer({ status: 'PENDING', content: '', modelName: 'lark-2', updatedAt: minute(1) })
    const response = answer({ status: 'PENDING', content: 'Because', replyTo: null, updatedAt: minute(1) })
    const refetch = answer({ contentParts: [{ type: 'text', text: 'Because air…' }, file], tokenCount: '12' })
    for (const order of permutations([event, response, refetch, event, refetch])) {
      expect(merge(order)).toMatchObject({
        status: 'COMPLETED',
        content: refetch.content,
        contentParts: refetch.contentParts,
        replyTo: 'question',
        tokenCount: '12',
      })
    }
  })

  test('what a copy leaves open is taken from the other', () => {
    expect(merge([question(), question({ askFrom: null, userName: null })])).toEqual(question())
    expect(merge([answer(), answer({ modelName: '', replyTo: null })])).toEqual(answer())
  })

  test('a late response takes no reaction away', () => {
    const reactedAt = minute(1)
    const reaction = {
      emoji: '🎉',
      reactorType: 'MODEL',
      reactorId: 'a',
      reactorName: 'A',
      reactedAt,
    } as const
    const reactions = [reaction]
    expect(merge([question({ reactions }), question({ reactions: [] })])).toMatchObject({ reactions })
  })

  test('a copy of another role replaces the message', () => {
    expect(merge([question({ id: 'x' }), answer({ id: 'x' })])).toEqual(answer({ id: 'x' }))
  })
})

describe('lists of parts', () => {
  const part = (seq: number) => ({ type: 'text-delta', seq })
  test.each([
    [
      'late and repeated parts find their place',
      [part(0), part(2)],
      [part(1), part(2)],
      [part(0), part(1), part(2)],
    ],
    ['a disordered buffer is put in order', [], [part(2), part(0), part(2)], [part(0), part(2)]],
    ['stored parts replace each other whole', [file], [file], [file]],
    ['stored parts replace streamed ones', [part(0)], [file], [file]],
    ['streamed parts never replace stored ones', [file], [part(0)], [file]],
    ['an empty list changes nothing', [file], [], [file]],
    ['nor does an absent one', [file], undefined, [file]],
    ['two absent ones stay absent', undefined, undefined, undefined],
  ])('%s', (_, existing, incoming, merged) => {
    expect(mergeContentParts<object>(existing, incoming)).toEqual(merged)
  })
})
