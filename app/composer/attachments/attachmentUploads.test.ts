import type { Asset } from '@api/records'
import { afterEach, expect, test, vi } from 'vitest'
import { notifyUserDeparture } from '@/session/state/userDeparture'
import { createAttachmentUploads, UPLOAD_CONCURRENCY } from './attachmentUploads'

afterEach(() => vi.restoreAllMocks())

const asset = (id: string): Asset => ({
  id,
  url: `/files/${id}.png`,
  type: 'image',
  mediaType: 'image/png',
  originalFilename: null,
  sizeBytes: 3,
  createdAt: '2026-01-01T00:00:00.000Z',
})

/** A fake upload with manual responses, and countable previews. */
function scene() {
  const running: { name: string; signal: AbortSignal; succeed: () => void; fail: () => void }[] = []
  const previews = new Set<string>()
  let serial = 0
  vi.spyOn(URL, 'createObjectURL').mockImplementation(() => {
    const url = `blob:${serial++}`
    previews.add(url)
    return url
  })
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation((url) => void previews.delete(url))

  const uploads = createAttachmentUploads({
    upload: ({ name }, signal) =>
      new Promise((resolve, reject) => {
        const end = (settle: () => void) => () => {
          if (running.includes(call)) running.splice(running.indexOf(call), 1)
          settle()
        }
        const call = {
          name,
          signal,
          succeed: end(() => resolve(asset(`asset-${serial++}`))),
          fail: end(() => reject(new Error('refused'))),
        }
        running.push(call)
        signal.addEventListener('abort', call.fail)
      }),
  })
  const file = () => new File(['abc'], `${serial++}.png`, { type: 'image/png' })
  return { uploads, running, previews, file }
}

/** A seeded random generator. */
function dice(seed: number) {
  return (sides: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % sides
  }
}

test('whatever is added, removed, tried again and finished, no slot and no preview is lost', async () => {
  for (let seed = 1; seed <= 60; seed++) {
    const { uploads, running, previews, file } = scene()
    const { items } = uploads
    const roll = dice(seed)
    const any = <Item>(list: readonly Item[]) => list[roll(Math.max(1, list.length))]
    const deeds = [
      () => uploads.add(Array.from({ length: roll(4) }, file)),
      () => uploads.remove(any(items.value)?.id ?? ''),
      // Also those that haven't failed: nothing may be uploaded twice.
      () => uploads.retry(any(items.value)?.id ?? ''),
      () => any(running)?.succeed(),
      () => any(running)?.fail(),
      () => uploads.keepOnly(items.value.filter(() => roll(4) > 0)),
    ]
    for (let step = 0; step < 80; step++) {
      deeds[roll(deeds.length)]!()
      if (roll(2)) await new Promise(setImmediate)
      expect(running.length).toBeLessThanOrEqual(UPLOAD_CONCURRENCY)
      expect(new Set(running.map(({ name }) => name)).size).toBe(running.length)
    }
    await vi.waitFor(() => {
      for (const { succeed } of [...running]) succeed()
      expect(items.value.every(({ status }) => status === 'ready' || status === 'error')).toBe(true)
    })
    // Those of finished uploads are kept for the transcript.
    notifyUserDeparture('')
    const shown = items.value.filter(({ status }) => status === 'error').map(({ url }) => url)
    expect([...previews].sort()).toEqual(shown.sort())
    uploads.keepOnly([])
    expect(previews.size).toBe(0)
  }
})

test('a file that failed goes to the end of the line, and a removed one makes room', async () => {
  const { uploads, running, file } = scene()
  uploads.add(Array.from({ length: 5 }, file))
  const [first, second, third, fourth, fifth] = uploads.items.value.map(({ name }) => name)
  running[0]!.fail()
  await vi.waitFor(() => expect(running.map(({ name }) => name)).toEqual([second, third, fourth]))
  uploads.retry(uploads.items.value[0]!.id)
  uploads.remove(uploads.items.value[1]!.id)
  await vi.waitFor(() => expect(running.map(({ name }) => name)).toEqual([third, fourth, fifth]))
  running[0]!.succeed()
  await vi.waitFor(() => expect(running.at(-1)!.name).toBe(first))
})
