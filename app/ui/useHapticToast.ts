import { toast } from 'vue-sonner'
import { useHaptics } from '../shell/foundation/useHaptics'

type ToastOptions = Parameters<typeof toast>[1]

/** The application's toasts; success, warning and error can also be felt in the phone shell. */
export function useHapticToast() {
  const haptics = useHaptics()
  const withHaptic = (kind: 'success' | 'warning' | 'error') => (message: string, options?: ToastOptions) => {
    haptics.play(kind)
    return toast[kind](message, options)
  }
  return {
    toast: Object.assign((message: string, options?: ToastOptions) => toast(message, options), {
      success: withHaptic('success'),
      warning: withHaptic('warning'),
      error: withHaptic('error'),
    }),
  }
}
