import { ref, watch } from 'vue'
import { useStampedLog } from '../frame/useStampedLog'
import { useTimers } from '../frame/useTimers'

interface FakeMessage {
  text: string
  attachmentCount: number
}

interface QueueItem extends FakeMessage {
  id: string
  status: 'waiting' | 'sending'
}

const BUSY_MS = 600
const STREAMING_MS = 2200
const HAND_OVER_MS = 600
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

  function scheduleFinish() {
    if (status.value === 'streaming' && !isHeld.value) timers.after(STREAMING_MS, finish)
  }
  watch(isHeld, scheduleFinish, { flush: 'sync' })

  function finish() {
    timers.cancelAll()
    status.value = 'idle'
    const [next] = queue.value
    if (!next) return
    next.status = 'sending'
    timers.after(HAND_OVER_MS, () => {
      queue.value.shift()
      deliver(next)
    })
  }

  function deliver({ text, attachmentCount }: FakeMessage) {
    record({ text, attachmentCount })
    startResponse()
  }

  function enqueue(message: FakeMessage) {
    queue.value.push({ ...message, id: `q-${++queuedCount}`, status: 'waiting' })
  }

  return {
    status,
    isHeld,
    queue,
    sent,
    startResponse,
    finish,
    send(message: FakeMessage) {
      const isFree = status.value === 'idle' && queue.value[0]?.status !== 'sending'
      if (isFree) deliver(message)
      else enqueue(message)
    },
    queueSample() {
      const text = SAMPLES[sampleCount++ % SAMPLES.length]!
      enqueue({ text, attachmentCount: sampleCount % 3 === 0 ? 2 : 0 })
    },
    /** Removes and returns an item, unless it is being sent. */
    take(id: string) {
      const item = queue.value.find((each) => each.id === id && each.status === 'waiting')
      queue.value = queue.value.filter((each) => each !== item)
      return item
    },
    clear() {
      queue.value = queue.value.filter((item) => item.status === 'sending')
    },
  }
}
