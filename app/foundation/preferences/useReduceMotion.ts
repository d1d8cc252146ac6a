import { usePreference } from './preferences'

/** The person's own switch for decorative motion, beside the system's. */
export function useReduceMotion() {
  return { isPotato: usePreference('reduceMotion') }
}
