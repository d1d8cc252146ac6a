interface TypingContext {
  conversationId: string | null
  currentUserId: string | null
  workspaceMemberCount: number
}

export interface TypingEvent {
  conversationId: string
  userId: string
  userName: string
}

interface TypingTrackerOptions {
  context: () => TypingContext
  /** Sends a typing event. */
  emit: (event: { conversationId: string }) => void
  onUsersChanged: (users: ReadonlyMap<string, string>) => void
  now?: () => number
}

const EXPIRY_MS = 3000
const THROTTLE_MS = 1000

/** Tracks who is typing. Events expire after three seconds, and own ones are sent once a second at most. */
export function createTypingTracker({ context, emit, onUsersChanged, now = Date.now }: TypingTrackerOptions) {
  let users: ReadonlyMap<string, string> = new Map()
  const timers = new Map<string, ReturnType<typeof setTimeout>>()
  let lastEmit = Number.NEGATIVE_INFINITY

  function setUsers(next: ReadonlyMap<string, string>) {
    users = next
    onUsersChanged(users)
  }

  function remove(userId: string) {
    clearTimeout(timers.get(userId))
    timers.delete(userId)
    if (users.has(userId)) setUsers(new Map([...users].filter(([id]) => id !== userId)))
  }

  function reset() {
    for (const timer of timers.values()) clearTimeout(timer)
    timers.clear()
    lastEmit = Number.NEGATIVE_INFINITY
    if (users.size) setUsers(new Map())
  }

  return {
    notifyTyping() {
      const { conversationId, currentUserId, workspaceMemberCount } = context()
      if (!conversationId || !currentUserId || workspaceMemberCount < 2) return false
      if (now() - lastEmit < THROTTLE_MS) return false
      lastEmit = now()
      emit({ conversationId })
      return true
    },
    receive({ conversationId, userId, userName }: TypingEvent) {
      const { conversationId: shown, currentUserId } = context()
      if (!shown || !currentUserId || conversationId !== shown || userId === currentUserId) return
      clearTimeout(timers.get(userId))
      timers.set(
        userId,
        setTimeout(() => remove(userId), EXPIRY_MS),
      )
      setUsers(new Map([...users, [userId, userName]]))
    },
    /** Call when the user's message has arrived. */
    remove,
    reset,
  }
}
