import {
  computed,
  type InjectionKey,
  inject,
  type MaybeRefOrGetter,
  provide,
  reactive,
  ref,
  toValue,
  watch,
} from 'vue'

const DISCLOSURE: InjectionKey<Map<string, boolean>> = Symbol('transcript-disclosure-state')

/** Stores which sections are open, so that it survives virtual scrolling. */
export function provideTranscriptDisclosure() {
  provide(DISCLOSURE, reactive(new Map()))
}

export function useTranscriptDisclosure(
  key: MaybeRefOrGetter<string>,
  openByDefault: MaybeRefOrGetter<boolean> = false,
) {
  const choices = inject(DISCLOSURE, null)
  const fallback = ref(choices?.get(toValue(key)) ?? toValue(openByDefault))

  watch(
    () => toValue(key),
    (next) => {
      fallback.value = choices?.get(next) ?? toValue(openByDefault)
    },
  )

  const open = computed({
    get: () => choices?.get(toValue(key)) ?? fallback.value,
    set: (value) => {
      fallback.value = value
      choices?.set(toValue(key), value)
    },
  })

  /** A later default never overrides a choice. */
  function setDefault(value: boolean) {
    if (!choices?.has(toValue(key))) fallback.value = value
  }

  return { open, setDefault }
}
