import { nextTick, ref } from 'vue'

interface ActiveOptionOptions {
  count: () => number
  optionId: (index: number) => string
  isSelectable?: (index: number) => boolean
}

/** The option that arrow keys lead to, round the ends and past those that can't be chosen; -1 is none. */
export function useActiveOption({ count, optionId, isSelectable = () => true }: ActiveOptionOptions) {
  const active = ref(-1)

  async function move(by: 1 | -1) {
    const total = count()
    let next = active.value < 0 && by < 0 ? 0 : active.value
    for (let tries = 0; tries < total; tries++) {
      next = (next + by + total) % total
      if (!isSelectable(next)) continue
      active.value = next
      await nextTick()
      document.getElementById(optionId(next))?.scrollIntoView({ block: 'nearest' })
      return
    }
    active.value = -1
  }

  return { active, move }
}
