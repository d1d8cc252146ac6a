import { computed, type MaybeRefOrGetter, nextTick, ref, toValue, useId, watch } from 'vue'

interface ListPickerOptions<Option> {
  options: MaybeRefOrGetter<readonly Option[]>
  onChoose: (option: Option) => void
  isSelectable?: (option: Option) => boolean
  /** Identifies an option whose record has changed. */
  keyOf?: (option: Option) => unknown
  /** Resets the active option when it changes. Usually the search text. */
  resetOn?: MaybeRefOrGetter<unknown>
  /** Keys that select the active option. */
  chooseKeys?: readonly string[]
  listId?: string
  /** No option is active until an arrow key is pressed. */
  startsIdle?: boolean
}

/** Keyboard and pointer navigation for a list of options while the focus stays in a text field. */
export function useListPicker<Option>({
  options,
  onChoose,
  isSelectable = () => true,
  keyOf = (option) => (option as { id?: unknown } | null)?.id ?? option,
  resetOn,
  chooseKeys = ['Enter'],
  listId = useId(),
  startsIdle = false,
}: ListPickerOptions<Option>) {
  /** -1 if no option can be selected. */
  const active = ref(-1)
  const optionId = (index: number) => `${listId}-option-${index}`
  const activeId = computed(() => (active.value < 0 ? undefined : optionId(active.value)))

  function canChoose(index: number) {
    const option = toValue(options)[index]
    return option !== undefined && isSelectable(option)
  }

  function activateFirst() {
    active.value = startsIdle ? -1 : toValue(options).findIndex(isSelectable)
  }

  // What others do can reorder the options. Enter still chooses the one that was highlighted.
  watch(
    () => toValue(options),
    (now, before) => {
      const last = before?.[active.value]
      active.value = last === undefined ? -1 : now.findIndex((option) => keyOf(option) === keyOf(last))
      if (!canChoose(active.value)) activateFirst()
    },
    { immediate: true },
  )
  watch(
    () => toValue(resetOn),
    async () => {
      activateFirst()
      await nextTick()
      document.getElementById(listId)?.scrollTo({ top: 0 })
    },
  )

  async function scrollTo(index: number) {
    await nextTick()
    document.getElementById(optionId(index))?.scrollIntoView({ block: 'nearest' })
  }

  function activate(index: number) {
    if (!canChoose(index)) return
    active.value = index
    void scrollTo(index)
  }

  /** Wraps around and skips disabled options. */
  function move(by: 1 | -1) {
    const total = toValue(options).length
    let next = active.value < 0 && by < 0 ? 0 : active.value
    for (let tries = 0; tries < total; tries++) {
      next = (next + by + total) % total
      if (canChoose(next)) return activate(next)
    }
  }

  function choose(index: number) {
    if (!canChoose(index)) return
    // A finger hasn't pointed at it before.
    active.value = index
    onChoose(toValue(options)[index]!)
  }

  /** Returns true if the list has handled the key. */
  function onKeyDown(event: KeyboardEvent): boolean {
    const hasModifier = event.shiftKey || event.ctrlKey || event.metaKey || event.altKey
    if (hasModifier || (active.value < 0 && !startsIdle)) return false
    if (event.key === 'ArrowDown') move(1)
    else if (event.key === 'ArrowUp') move(-1)
    else if (chooseKeys.includes(event.key) && active.value >= 0) choose(active.value)
    else return false
    event.preventDefault()
    return true
  }

  // Ignores pointer events caused by scrolling under a resting pointer.
  let lastPointer = ''
  function point(event: PointerEvent, index: number) {
    const pointer = `${event.clientX},${event.clientY}`
    if (pointer !== lastPointer && canChoose(index)) active.value = index
    lastPointer = pointer
  }

  /** For `v-bind` on the option's row. */
  const optionProps = (index: number) => ({
    id: optionId(index),
    'data-highlighted': active.value === index ? '' : undefined,
    onClick: () => choose(index),
    onPointermove: (event: PointerEvent) => point(event, index),
  })

  return { listId, active, activeId, activate, scrollTo, optionProps, onKeyDown }
}
