import { onScopeDispose, shallowRef, watch } from 'vue'

/** Follows `source`, but changes at most once a frame. */
export function useOncePerFrame<Value>(source: () => Value) {
  const value = shallowRef(source())
  let frame = 0

  watch(source, (latest) => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(() => {
      value.value = latest
    })
  })
  onScopeDispose(() => cancelAnimationFrame(frame))

  return value
}
