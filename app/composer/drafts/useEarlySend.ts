import { until } from '@vueuse/core'
import { nextTick, ref } from 'vue'

const PATIENCE_MS = 10_000

interface EarlySendOptions<Message> {
  /** Whether data is loading that the message needs. */
  isLoadingFor: (message: Message) => boolean
  /** The open page and the composer's current text. */
  written: () => string
  /** Sends the composer's content. */
  send: () => void
}

/** Holds a message that is sent while the page is loading. Going on writing takes it back. */
export function useEarlySend<Message>(options: EarlySendOptions<Message>) {
  const { isLoadingFor, written, send } = options
  const isHeld = ref(false)
  let isOverdue = false

  async function wait(message: Message) {
    isHeld.value = true
    const before = written()
    const isWaiting = () => isLoadingFor(message) && written() === before
    const isStuck = await until(isWaiting).toBe(false, { timeout: PATIENCE_MS, flush: 'pre' })
    isHeld.value = false
    // Lets the composer send again.
    await nextTick()
    if (written() !== before) return
    isOverdue = isStuck
    send()
    isOverdue = false
  }

  return {
    isHeld,
    /** Keeps the message until its data has loaded. False: send it now, ready or not. */
    hold(message: Message) {
      if (isOverdue || !isLoadingFor(message)) return false
      void wait(message)
      return true
    },
  }
}
