import { errorText } from '../errors/errorText'
import { useHapticToast } from './useHapticToast'

/** Shows a toast for a request, also when the component that sent it is gone by then. True on success. */
export async function reportOutcome(request: Promise<unknown>, successText?: string) {
  const { toast } = useHapticToast()
  try {
    await request
  } catch (error) {
    toast.error(errorText(error))
    return false
  }
  if (successText) toast.success(successText)
  return true
}
