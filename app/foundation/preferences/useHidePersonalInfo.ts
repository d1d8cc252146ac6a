import { computed } from 'vue'
import { usePreference } from './preferences'

const A = 'A'.charCodeAt(0)

/** Masks names and addresses while "hide personal info" is on. */
export const maskPersonalInfo = (text?: string | null) =>
  usePreference('hidePersonalInfo').value ? disguise(text ?? '') : (text ?? '')

export function useHidePersonalInfo() {
  const hidePersonalInfo = usePreference('hidePersonalInfo')
  return {
    hidePersonalInfo,
    mask: maskPersonalInfo,
    maskClass: computed(() => (hidePersonalInfo.value ? 'blur-xs select-none' : undefined)),
  }
}

/** Deterministic, and keeps the text's length and shape. */
function disguise(text: string) {
  // By code unit, so that characters outside the basic plane pass through.
  return text.replace(/./gs, (unit, position: number) => {
    const code = unit.charCodeAt(0)
    if (/\d/.test(unit)) return String((code + 3 * position) % 10)
    if (!/\p{L}/u.test(unit)) return unit
    const letter = String.fromCharCode(A + ((code + 7 * position) % 26))
    return /[A-Z]/.test(unit) ? letter : letter.toLowerCase()
  })
}
