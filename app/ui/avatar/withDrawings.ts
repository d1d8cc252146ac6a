import { shallowRef } from 'vue'
import { quietMoment } from '@/foundation/loading/quietMoment'
import { untilLoaded } from '@/foundation/loading/untilLoaded'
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
  await quietMoment()
  drawings.value = await untilLoaded(() => import('./drawAvatars'))
}
