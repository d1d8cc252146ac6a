import type { ModelEntry } from '@api/records'
import { computed, type MaybeRefOrGetter, nextTick, shallowRef, toValue } from 'vue'
import { useNumberLocale } from '@/foundation/i18n/numberLocale'
import { useHaptics } from '@/foundation/preferences/useHaptics'
import { announce } from '@/ui/status/announce'
import { reorderByKeys } from '../../favorites/favoriteOrder'
import { useFavoriteModels } from '../../favorites/useFavoriteModels'
import { moveKey } from './dragGeometry'
import { useDragReorder } from './useDragReorder'

interface FavoriteReorderOptions {
  models: MaybeRefOrGetter<readonly ModelEntry[]>
  enabled: () => boolean
  container: MaybeRefOrGetter<HTMLElement | null>
  scroller: MaybeRefOrGetter<HTMLElement | null | undefined>
}

/** Shows the order while dragging, and saves it after the drop. */
export function useFavoriteReorder({ models, ...dragOptions }: FavoriteReorderOptions) {
  const haptics = useHaptics()
  const { formatNumber } = useNumberLocale()
  const { reorderFavorites } = useFavoriteModels()
  const previewOrder = shallowRef<readonly string[]>([])
  const orderedModels = computed(() =>
    reorderByKeys(toValue(models), dragOptions.enabled() ? previewOrder.value : [], ({ name }) => name),
  )
  const keys = () => orderedModels.value.map(({ name }) => name)

  const { isDragging, draggingKey, onPointerDown } = useDragReorder({
    ...dragOptions,
    keys,
    setKeys(order) {
      previewOrder.value = order
    },
    onPickup: () => haptics.selectionStart(),
    onShuffle: () => haptics.selectionChanged(),
    async onCommit(order, changed) {
      haptics.selectionEnd()
      if (changed) await reorderFavorites(order)
      clearPreview()
    },
    onAbort() {
      haptics.selectionEnd()
      clearPreview()
    },
  })

  function clearPreview() {
    if (!isDragging.value) previewOrder.value = []
  }

  /** The keyboard's way: one place earlier or later. */
  async function moveByKey(name: string, step: number) {
    const order = moveKey(keys(), name, keys()[keys().indexOf(name) + step])
    if (!order) return
    const handle = document.activeElement as HTMLElement
    previewOrder.value = order
    await nextTick()
    // Moving an element in the document takes its focus away.
    handle.focus()
    announce(`${formatNumber(order.indexOf(name) + 1)} / ${formatNumber(order.length)}`)
    await reorderFavorites(order)
    clearPreview()
  }

  return { orderedModels, draggingKey, onPointerDown, moveByKey }
}
