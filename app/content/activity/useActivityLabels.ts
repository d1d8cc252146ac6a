import { isolate, translate } from '@/foundation/i18n/i18n'
import { useNumberLocale } from '@/foundation/i18n/numberLocale'
import type { ReasoningItem } from '../timeline/renderBlocks'
import { type CompletedSave, getToolRegistryEntry } from '../tools/assistantToolEvidence'
import { formatDurationLabel } from './durationLabel'

/** The labels of an answer's steps, in the current language and its digits. */
export function useActivityLabels() {
  const { formatNumber } = useNumberLocale()

  /** Not every service says which tool it ran. */
  function toolLabel(key: string, toolName: string) {
    const nameKey = getToolRegistryEntry(toolName).nameKey
    if (toolName) return translate(key, { tool: nameKey ? translate(nameKey) : toolName })
    const text = translate(key, { tool: translate('assistant-tool-unnamed') })
    return text.charAt(0).toUpperCase() + text.slice(1)
  }

  const durationLabel = (milliseconds: number | null) =>
    formatDurationLabel(milliseconds, translate, formatNumber)

  function reasoningLabel({ durationMs, stepCount }: Pick<ReasoningItem, 'durationMs' | 'stepCount'>) {
    const duration = durationLabel(durationMs)
    if (!duration) return translate('assistant-reasoning')
    if (stepCount <= 1) return translate('assistant-thought-for', { duration })
    return translate('assistant-thought-for-steps', { duration, steps: stepCount })
  }

  function receiptLabel({ saved, conflicts, brainName }: CompletedSave) {
    const text = translate('assistant-tool-brain-saved-batch', { brain: isolate(brainName) }, saved)
    if (!conflicts) return text
    return text + translate('separator') + translate('assistant-tool-brain-duplicates-skipped', conflicts)
  }

  return { toolLabel, durationLabel, reasoningLabel, receiptLabel }
}
