/*
 * Simulates a chat response that is busy, then streams, then finishes, and delivers the next
 * queued message on each finish. Sending while idle delivers directly; otherwise the message
 * waits. While held, a response that starts streaming gets no finish timer until the hold is
 * released.
 */
import { ref, watch } from 'vue'
import { useStampedLog } from '../frame/useStampedLog'
import { useTimers } from '../frame/useTimers'

interface FakeMessage {
  text: string
  attachmentCount: number
}

interface QueueItem extends FakeMessage {
  id: string
  isResting: false
}

const BUSY_MS = 600
const STREAMING_MS = 2200
const SAMPLES = [
  'Translate the summary into Spanish.',
  'And what does that mean for the delivery times?',
  'Write a follow-up e-mail based on this answer.',
]

/** A fake response, and a queue that hands over one message each time it finishes. */
export function useFakeQueue() {
  const status = ref<'idle' | 'busy' | 'streaming'>('idle')
  const isHeld = ref(false)
  const queue = ref<QueueItem[]>([])
  const { entries: sent, record } = useStampedLog<FakeMessage>()
  const timers = useTimers()
  let queuedCount = 0
  let sampleCount = 0

  function startResponse() {
    timers.cancelAll()
    status.value = 'busy'
    timers.after(BUSY_MS, () => {
      status.value = 'streaming'
      scheduleFinish()
    })
  }

  // Called when streaming begins and when the hold changes, so whichever comes last starts the
  // 2200 ms.
  function scheduleFinish() {
    if (status.value === 'streaming' && !isHeld.value) timers.after(STREAMING_MS, finish)
  }
  // The sync flush starts the timer during the assignment itself; the default would wait for a
  // later microtask.
  watch(isHeld, scheduleFinish, { flush: 'sync' })

  function finish() {
    // When finishing by hand on an empty queue, a leftover busy timer would otherwise turn idle
    // into streaming.
    timers.cancelAll()
    status.value = 'idle'
    const next = queue.value.shift()
    if (next) deliver(next)
  }

  function deliver({ text, attachmentCount }: FakeMessage) {
    record({ text, attachmentCount })
    startResponse()
  }

  function enqueue(message: FakeMessage) {
    queue.value.push({ ...message, id: `q-${++queuedCount}`, isResting: false })
  }

  return {
    status,
    isHeld,
    queue,
    sent,
    startResponse,
    finish,
    send(message: FakeMessage) {
      if (status.value === 'idle') deliver(message)
      else enqueue(message)
    },
    queueSample() {
      // The counter rises before the next line reads it, so the third sample, at index 2, is the
      // one with two attachments.
      const text = SAMPLES[sampleCount++ % SAMPLES.length]!
      enqueue({ text, attachmentCount: sampleCount % 3 === 0 ? 2 : 0 })
    },
    /** Removes and returns an item. */
    take(id: string) {
      const item = queue.value.find((each) => each.id === id)
      queue.value = queue.value.filter((each) => each !== item)
      return item
    },
    clear() {
      queue.value = []
    },
  }
}
