import { computed } from 'vue'
import { useReducedMotion } from '@/foundation/preferences/reducedMotion'
import type { AvatarPace } from './userAvatarSrc'

export function useAvatarMotion(requested: AvatarPace = 'slow') {
  const reducedMotion = useReducedMotion()
  return computed<AvatarPace>(() => (reducedMotion.value ? 'none' : requested))
}
