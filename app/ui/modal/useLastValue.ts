import { computed, type MaybeRefOrGetter, toValue } from 'vue'

/** Keeps the last defined value, to show it while fading out. */
export const useLastValue = <Value>(source: MaybeRefOrGetter<Value | null | undefined>) =>
  computed<Value | undefined>((previous) => toValue(source) ?? previous)
