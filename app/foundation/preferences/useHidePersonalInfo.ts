import { computed } from 'vue'
import { usePreference } from './preferences'

const A = 'A'.charCodeAt(0)

/** Disguises names and addresses while the person shares their screen. */
export function useHidePersonalInfo() {
  const hidePersonalInfo = usePreference('hidePersonalInfo')
  return {
    hidePersonalInfo,
    mask: (text?: string | null) => (hidePersonalInfo.value ? disguise(text ?? '') : (text ?? '')),
    maskClass: computed(() => (hidePersonalInfo.value ? 'blur-[3px]' : undefined)),
  }
}

/** Always the same disguise for the same text, in its length and shape. */
function disguise(text: string) {
  return [...text]
    .map((character, position) => {
      const code = character.codePointAt(0)!
      if (/\d/.test(character)) return String((code + 3 * position) % 10)
      if (!/\p{L}/u.test(character)) return character
      const letter = String.fromCharCode(A + ((code + 7 * position) % 26))
      return /[A-Z]/.test(character) ? letter : letter.toLowerCase()
    })
    .join('')
}
