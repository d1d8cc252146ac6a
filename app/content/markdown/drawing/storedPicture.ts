import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'

const PICTURE_PATH = /^\/(files\/[\w-]+(\.\w+)?|sample-picture\/\d+)$/

/** Only stored files and sample images may be loaded automatically. Other API paths could trigger actions. */
export function isStoredPicture(address: string): boolean {
  const service = runtimeConfig().API_ENDPOINT.replace(/\/$/, '')
  return (
    URL.canParse(service) && address.startsWith(service) && PICTURE_PATH.test(address.slice(service.length))
  )
}
