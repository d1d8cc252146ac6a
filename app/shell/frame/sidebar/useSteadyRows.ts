import { nextTick, type Ref, watch } from 'vue'

/** What is written elsewhere lifts conversations to the top: those that one is looking at stay where they are. */
export function useSteadyRows(list: Readonly<Ref<HTMLElement | null>>, rows: Readonly<Ref<unknown[]>>) {
  watch(rows, async () => {
    const element = list.value
    if (!element?.scrollTop) return
    const { top, bottom } = element.getBoundingClientRect()
    const placeOf = (row: Element) => row.getBoundingClientRect().top + element.scrollTop
    const seen = [...element.querySelectorAll('[data-index]')]
      .map((row) => ({ row, place: placeOf(row) }))
      .filter(({ place }) => place > top + element.scrollTop && place < bottom + element.scrollTop)

    await nextTick()
    const moves = seen.filter(({ row }) => row.isConnected).map(({ row, place }) => placeOf(row) - place)
    // The middle one, since the lifted conversation may be among them.
    const move = moves.sort((a, b) => a - b)[moves.length >> 1]
    if (move) element.scrollTop += move
  })
}
