import { useTimeoutFn } from '@vueuse/core'
import { computed, nextTick, shallowRef, watch } from 'vue'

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
export function useEarlySend<Message extends { text: string }>({
  isLoadingFor,
  text,
  send,
}: EarlySendOptions<Message>) {
  const held = shallowRef<Message | null>(null)
  let isOverdue = false

  async function release() {
    const isUnchanged = held.value?.text === text()
    held.value = null
    // Lets the composer send again.
    await nextTick()
    if (isUnchanged) send()
    isOverdue = false
  }
  const patience = useTimeoutFn(
    () => {
      isOverdue = true
      void release()
    },
    PATIENCE_MS,
    { immediate: false },
  )
  watch(
    () => held.value !== null && (!isLoadingFor(held.value) || held.value.text !== text()),
    (isOver) => {
      if (isOver) void release()
    },
  )
  watch(held, (message) => (message ? patience.start() : patience.stop()))

  return {
    isHeld: computed(() => held.value !== null),
    /** False if the message can be sent now, or has waited long enough to tell why it can't. */
    hold(message: Message) {
      if (isOverdue || !isLoadingFor(message)) return false
      held.value = message
      return true
    },
  }
}
