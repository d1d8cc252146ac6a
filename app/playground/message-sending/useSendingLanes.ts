/*
 * Stages simulated message sends in separate lanes so that pending-state treatments can be tried
 * out. sendInLane appends a reactive message, and timers then walk that same object from pending
 * to completed to no longer just settled, so the view follows without a new array. A lane keeps
 * its newest three messages.
 */
import { reactive, ref } from 'vue'
import { useTimers } from '../frame/useTimers'

export type Treatment = 'clock' | 'shimmer' | 'morph' | 'settle'
type Lane = Treatment | 'production'

export interface SendingDemoMessage {
  id: number
  text: string
  status: 'PENDING' | 'COMPLETED'
  /** The grace delay has passed, so the pending treatment may show. */
  pendingVisible: boolean
  justSettled: boolean
  sentAt: Date
}

const SAMPLE_TEXTS = [
  'hi',
  'on my way!',
  'did you see the new build?',
  'the sending state finally feels right 🚀',
  'ok let me try one more',
]
const LANE_SIZE = 3
const GRACE_MS = 400
const SETTLE_MS = 900

/** Simulated sends: each message is pending for the latency that was set when it went out. */
export function useSendingLanes() {
  const latencyMs = ref(1500)
  const hasGrace = ref(true)
  const lanes = reactive(new Map<Lane, SendingDemoMessage[]>())
  const { after } = useTimers()
  let nextId = 0

  const messagesIn = (lane: Lane) => lanes.get(lane) ?? []

  function sendInLane(lane: Lane) {
    // The counter is shared by the lanes, so the sample texts advance across them and start over
    // at id 5.
    const id = nextId++
    const message = reactive<SendingDemoMessage>({
      id,
      text: SAMPLE_TEXTS[id % SAMPLE_TEXTS.length]!,
      status: 'PENDING',
      pendingVisible: !hasGrace.value,
      justSettled: false,
      sentAt: new Date(),
    })
    lanes.set(lane, [...messagesIn(lane), message].slice(-LANE_SIZE))

    // With grace on and a latency of 300 ms, the message is completed before this 400 ms check, so
    // pendingVisible stays false throughout.
    after(GRACE_MS, () => {
      message.pendingVisible = message.status === 'PENDING'
    })
    after(latencyMs.value, () => {
      Object.assign(message, { status: 'COMPLETED', pendingVisible: false, justSettled: true })
      after(SETTLE_MS, () => {
        message.justSettled = false
      })
    })
  }

  return { latencyMs, hasGrace, messagesIn, sendInLane, clear: () => lanes.clear() }
}
