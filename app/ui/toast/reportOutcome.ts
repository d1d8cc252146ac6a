import { errorText } from '../errors/errorText'
import { useHapticToast } from './useHapticToast'

/** Shows a toast with a request's result, also after the component has unmounted. Returns true on success. */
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
