import { type Ref, ref, watch } from 'vue'

/** Tracks running actions: one of each kind at a time. */
export function useRunningActions(
  conversationId: Readonly<Ref<string | null>>,
  tellFailure: (error: unknown) => void,
) {
  const running = {
    export: ref<string | null>(null),
    download: ref<string | null>(null),
    branch: ref<string | null>(null),
    turn: ref<string | null>(null),
    deletion: ref<string | null>(null),
  }
  watch(
    conversationId,
    () => {
      for (const messageId of Object.values(running)) messageId.value = null
    },
    { flush: 'sync' },
  )

  /** Returns false if the same action is already running. */
  function run(
    action: keyof typeof running,
    messageId: string,
    work: () => Promise<unknown>,
    tell = tellFailure,
  ) {
    const current = running[action]
    if (current.value) return false
    current.value = messageId
    void work()
      .catch(tell)
      .finally(() => {
        if (current.value === messageId) current.value = null
      })
    return true
  }

  return { running, run }
}
