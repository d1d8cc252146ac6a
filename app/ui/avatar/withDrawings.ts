import { shallowRef } from 'vue'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { pageSettled } from '@/foundation/loading/pageSettled'
import { TRANSPARENT_PIXEL } from '../image/transparentPixel'

type Drawings = typeof import('./drawAvatars')

const drawings = shallowRef<Drawings>()
let isLoading = false

/** DiceBear is too heavy for the first load. Avatars are empty until it has loaded. */
export function withDrawings(draw: (drawings: Drawings) => string): string {
  if (drawings.value) return draw(drawings.value)
  if (!isLoading) void load()
  return TRANSPARENT_PIXEL
}

async function load() {
  isLoading = true
  await pageSettled()
  drawings.value = await loadWithRetry(() => import('./drawAvatars'))
}
