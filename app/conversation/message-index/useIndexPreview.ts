import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { remPx } from '@/foundation/platform/remPx'
import type { MessageIndexEntry } from './messageIndex'

const OPEN_MS = 120
const CLOSE_MS = 180
const EDGE_PX = 8

/** The preview card beside the ticks, with a delay before closing. */
export function useIndexPreview({
  frame,
  hasEntries,
}: {
  frame: () => HTMLElement | null
  hasEntries: () => boolean
}) {
  const isOpen = ref(false)
  const card = shallowRef<{ entry: MessageIndexEntry; top: number } | null>(null)
  let timer: ReturnType<typeof setTimeout> | undefined

  function setOpen(open: boolean, delay = 0) {
    clearTimeout(timer)
    const apply = () => {
      isOpen.value = open && hasEntries()
    }
    if (delay) timer = setTimeout(apply, delay)
    else apply()
  }
  onBeforeUnmount(() => clearTimeout(timer))

  function pointAt(entry: MessageIndexEntry, tick: HTMLElement) {
    const area = frame()?.getBoundingClientRect()
    if (!area) return
    const { top, height } = tick.getBoundingClientRect()
    const cardHeight = previewHeight(entry)
    const lowest = Math.max(EDGE_PX, area.height - cardHeight - EDGE_PX)
    const wanted = top + height / 2 - area.top - cardHeight / 2
    card.value = { entry, top: Math.min(Math.max(wanted, EDGE_PX), lowest) }
  }

  return {
    isOpen,
    card,
    pointAt,
    openSoon: () => matchMedia('(hover: hover)').matches && setOpen(true, OPEN_MS),
    openNow: () => setOpen(true),
    closeSoon: () => setOpen(false, CLOSE_MS),
    closeNow: () => setOpen(false),
  }
}

export function previewHeight({ reply, isComment }: Pick<MessageIndexEntry, 'reply' | 'isComment'>): number {
  return remPx((reply ? 118 : 52) + (isComment ? 28 : 0))
}
