import type { ExternalToast, toast as Show } from 'vue-sonner'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { useHaptics } from '@/foundation/preferences/useHaptics'

type Message = Parameters<typeof Show.success>[0]
type Kind = 'success' | 'info' | 'warning' | 'error'

/** Milliseconds that it takes to read a text. */
const readingTime = (message: Message) => (typeof message === 'string' ? message.length * 60 : 0)

export const loadToasts = () => import('vue-sonner')

/** Toasts with haptic feedback. Their code loads with the first one. */
export function useHapticToast() {
  const haptics = useHaptics()
  const show = (kind: Kind) => async (message: Message, options?: ExternalToast) => {
    // An aborted call has nothing to say.
    if (!message) return
    if (kind !== 'info') haptics[kind]()
    const { toast } = await loadWithRetry(loadToasts)
    toast[kind](message, { duration: Math.max(4000, readingTime(message)), ...options })
  }
  return {
    toast: { success: show('success'), info: show('info'), warning: show('warning'), error: show('error') },
  }
}
