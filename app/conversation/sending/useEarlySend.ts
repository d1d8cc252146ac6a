import { until } from '@vueuse/core'
import { computed, nextTick, shallowRef } from 'vue'

const PATIENCE_MS = 10_000

interface EarlySendOptions<Message> {
  /** Whether data is loading that the message needs. */
  isLoadingFor: (message: Message) => boolean
  /** The composer's current text. */
  text: () => string
  /** Sends the composer's content. */
  send: () => void
}

/** Holds a message that is sent while the page is loading. Going on writing takes it back. */
export function useEarlySend<Message extends { text: string }>(options: EarlySendOptions<Message>) {
  const { isLoadingFor, text, send } = options
  const held = shallowRef<Message | null>(null)
  let isOverdue = false

  async function wait(message: Message) {
    held.value = message
    const isWaiting = () => isLoadingFor(message) && text() === message.text
    const isStuck = await until(isWaiting).toBe(false, { timeout: PATIENCE_MS, flush: 'pre' })
    held.value = null
    // Lets the composer send again.
    await nextTick()
    if (text() !== message.text) return
    isOverdue = isStuck
    send()
    isOverdue = false
  }

  return {
    isHeld: computed(() => held.value !== null),
    /** Keeps the message until its data has loaded. False: send it now, ready or not. */
    hold(message: Message) {
      if (isOverdue || !isLoadingFor(message)) return false
      void wait(message)
      return true
    },
  }
}
