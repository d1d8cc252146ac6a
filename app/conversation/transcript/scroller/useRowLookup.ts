import { computed, type Ref, watch } from 'vue'
import type { TranscriptRow } from '../../transcript-rows/transcriptRows'

export type RowLookup = ReturnType<typeof useRowLookup>

export function useRowLookup(rows: Ref<TranscriptRow[]>) {
  // Returns the same array while the keys are equal, so that streaming doesn't rebuild the layout.
  const keys = computed<string[]>((previous) => {
    const next = rows.value.map((row) => row.key)
    const isSame = previous?.length === next.length && next.every((key, index) => key === previous[index])
    return isSame ? previous : next
  })
  const places = computed(() => new Map(keys.value.map((key, index) => [key, index])))
  // Not reactive, since it is read thousands of times per layout.
  let currentRows = rows.value
  watch(
    rows,
    (next) => {
      currentRows = next
    },
    { flush: 'sync' },
  )

  const indexOf = (key: string | undefined) => places.value.get(key ?? '')
  return {
    keys,
    indexOf,
    currentRows: () => currentRows,
    rowOf: (key: string) => currentRows[indexOf(key) ?? -1],
  }
}
