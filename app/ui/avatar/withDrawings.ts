import { shallowRef } from 'vue'
import { untilLoaded } from '@/foundation/loading/untilLoaded'
import { whenIdle } from '@/foundation/loading/whenIdle'
import { TRANSPARENT_PIXEL } from '../image/transparentPixel'

type Drawings = typeof import('./drawAvatars')

const drawings = shallowRef<Drawings>()
let isLoading = false

/** The drawing kit weighs too much for the first page: until it is there, a picture is empty. */
export function withDrawings(draw: (drawings: Drawings) => string): string {
  if (drawings.value) return draw(drawings.value)
  if (!isLoading) void load()
  return TRANSPARENT_PIXEL
}

async function load() {
  isLoading = true
  await whenIdle()
  drawings.value = await untilLoaded(() => import('./drawAvatars'))
}
