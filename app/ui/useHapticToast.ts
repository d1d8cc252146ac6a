import { type ExternalToast, toast as show } from 'vue-sonner'
import { useHaptics } from '../shell/foundation/useHaptics'

type Message = Parameters<typeof show.success>[0]

/** The application's toasts; good news, warnings and failures can be felt too. */
export function useHapticToast() {
  const haptics = useHaptics()
  const felt = (kind: 'success' | 'warning' | 'error') => (message: Message, options?: ExternalToast) => {
    haptics[kind]()
    return show[kind](message, options)
  }
  const toast = Object.assign((...toastArguments: Parameters<typeof show>) => show(...toastArguments), show, {
    success: felt('success'),
    warning: felt('warning'),
    error: felt('error'),
  })
  return { toast }
}
