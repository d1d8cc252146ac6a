import { usePreference } from '@/foundation/preferences/preferences'

/** On, a growing answer is followed with a spring; off, at once. */
export function useChatSmoothFollow() {
  return { smoothFollow: usePreference('chatSmoothFollow') }
}
