import { usePreferredReducedMotion } from '@vueuse/core'
import { computed } from 'vue'
import { useReduceMotion } from '@/foundation/preferences/useReduceMotion'
import type { AvatarPace } from './userAvatarSrc'

export function useAvatarMotion(requested: AvatarPace = 'slow') {
  const { isPotato } = useReduceMotion()
  const system = usePreferredReducedMotion()
  return computed<AvatarPace>(() => (isPotato.value || system.value === 'reduce' ? 'none' : requested))
}
