import { computed } from 'vue'
import { hasText, translate } from '@/foundation/i18n/i18n'

const BASE_KEY = 'page.chat.suggestions.greeting-question'
const MOST = 8

/** Shared, to avoid picking the same question twice in a row. */
let lastPicked = ''

export function useGreetingQuestion() {
  const picked = pickKey()
  return computed(() => translate(hasText(picked) ? picked : BASE_KEY))
}

function pickKey() {
  const further = Array.from({ length: MOST - 1 }, (_, index) => `${BASE_KEY}-${index + 2}`)
  const end = further.findIndex((key) => !hasText(key))
  const keys = [BASE_KEY, ...further.slice(0, end < 0 ? undefined : end)]
  const fresh = keys.length > 1 ? keys.filter((key) => key !== lastPicked) : keys
  lastPicked = fresh[Math.floor(Math.random() * fresh.length)] ?? BASE_KEY
  return lastPicked
}
