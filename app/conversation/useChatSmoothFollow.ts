import { usePreference } from '../shell/foundation/preferences'

/** On, a growing answer is followed with a spring; off, at once. */
export function useChatSmoothFollow() {
  return { smoothFollow: usePreference('chatSmoothFollow') }
}
