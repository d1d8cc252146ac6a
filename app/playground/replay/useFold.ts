import { computed, ref } from 'vue'

/** Opens and folds by itself until the reader toggles it; from then on it follows only the reader. */
export function useFold(opensByItself: () => boolean) {
  const choice = ref<boolean>()
  return computed({
    get: () => choice.value ?? opensByItself(),
    set: (open) => {
      choice.value = open
    },
  })
}
