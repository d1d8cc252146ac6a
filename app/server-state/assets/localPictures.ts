import { shallowReactive } from 'vue'
import { onUserDeparture } from '@/session/state/userDeparture'

/** Object URLs of pictures uploaded from this page, by the URL of their upload. */
const pictures = new Map<string, string>()

/** Ids of files deleted on this page. The browser may still have their pictures. */
export const deletedFiles = shallowReactive(new Set<string>())

/** Shows an uploaded picture from the local file until the page closes, so that it isn't downloaded again. */
export const keepLocalPicture = (url: string, localUrl: string) => pictures.set(url, localUrl)

export const localPictureOf = (url: string) => pictures.get(url) ?? url

/** Uploads have their id in the URL. */
export function forgetLocalPicture(assetId: string) {
  for (const [url, localUrl] of pictures) {
    if (!url.includes(assetId)) continue
    pictures.delete(url)
    URL.revokeObjectURL(localUrl)
  }
}

onUserDeparture(() => forgetLocalPicture(''))
