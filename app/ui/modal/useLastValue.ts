import { computed, type MaybeRefOrGetter, toValue } from 'vue'

/** Keeps the last value that was set, for what still shows it while it fades out. */
export const useLastValue = <Value>(source: MaybeRefOrGetter<Value | null | undefined>) =>
  computed<Value | undefined>((previous) => toValue(source) ?? previous)
