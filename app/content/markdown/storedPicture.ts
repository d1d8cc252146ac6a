import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

/** Only pictures that the service itself keeps may load unasked. */
export function isStoredPicture(address: string): boolean {
  const { API_ENDPOINT } = runtimeConfig()
  return (
    URL.canParse(address) &&
    URL.canParse(API_ENDPOINT) &&
    new URL(address).origin === new URL(API_ENDPOINT).origin
  )
}
