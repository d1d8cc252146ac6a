import { computed, type Ref } from 'vue'
import { type SafeAreaInsets, useSafeAreaInsets } from './useSafeAreaInsets'

export type CollisionPadding = number | Partial<SafeAreaInsets>

const DEFAULT_PADDING = 8

/** Collision padding of floating content, including the safe area. */
export function useSafeAreaCollisionPadding(
  own: () => CollisionPadding | undefined,
): Readonly<Ref<SafeAreaInsets>> {
  const insets = useSafeAreaInsets()
  return computed(() => {
    const padding = own() ?? DEFAULT_PADDING
    const of = (side: keyof SafeAreaInsets) =>
      insets[side] + (typeof padding === 'number' ? padding : (padding[side] ?? 0))
    return { top: of('top'), right: of('right'), bottom: of('bottom'), left: of('left') }
  })
}
