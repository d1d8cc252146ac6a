import { reactive } from 'vue'
import type { Act } from './act'

const isLiveReasoning = (act: Act) => act.kind === 'reasoning' && act.isWorking

/** Which rows of one block stand open. The reader's choice holds over a row's own wish. */
export function useActivityDisclosure({ openWhileLive = isLiveReasoning } = {}) {
  const choices = reactive(new Map<string, boolean>())
  const isOpen = (act: Act) => act.isExpandable && (choices.get(act.key) ?? openWhileLive(act))
  return { isOpen, toggle: (act: Act) => choices.set(act.key, !isOpen(act)) }
}
