import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

const PICTURE_PATH = /^\/(files\/[\w-]+(\.\w+)?|sample-picture\/\d+)$/

/** Only the service's stored files and sample pictures may load unasked: its other paths act for the person. */
export function isStoredPicture(address: string): boolean {
  const service = runtimeConfig().API_ENDPOINT.replace(/\/$/, '')
  return (
    URL.canParse(service) && address.startsWith(service) && PICTURE_PATH.test(address.slice(service.length))
  )
}
