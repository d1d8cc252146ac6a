/*
 * Turns the activity items of a block into display records that the candidate designs share. A
 * computed list maps each item by kind: calls get their wording, evidence and tone from the tool
 * helpers, and other items become a thinking or reasoning record. Items are passed as a getter so
 * that reading them inside the computed is tracked.
 */
import { computed } from 'vue'
import { useActivityLabels } from '@/content/activity/useActivityLabels'
import { isToolBusy } from '@/content/parts/contentSegments'
import type { ActivityItem, ToolItem } from '@/content/timeline/renderBlocks'
import {
  buildToolEvidence,
  getToolRegistryEntry,
  isExpandableEvidence,
  toolPrimaryInput,
  toolStatusLabel,
} from '@/content/tools/assistantToolEvidence'
import { translate } from '@/foundation/i18n/i18n'
import type { Act } from './act'
import { evidenceTally } from './workSummary'

export function useActs(items: () => readonly ActivityItem[]) {
  const { toolLabel, reasoningLabel, receiptLabel } = useActivityLabels()

  function thoughtAct(item: Exclude<ActivityItem, ToolItem>): Act {
    // Storing the test in a const still narrows `item` to a reasoning item on the next line. A
    // live reasoning block and a bare thinking item both count as working, and have an empty short
    // label.
    const isSettled = item.kind === 'reasoning' && !item.live
    const title = isSettled ? reasoningLabel(item) : translate('assistant-thinking')
    return {
      key: item.key,
      kind: item.kind,
      item,
      title,
      subject: null,
      caption: title,
      shortLabel: isSettled ? title : '',
      tally: null,
      receiptText: null,
      tool: null,
      evidence: { kind: 'none' },
      tone: 'plain',
      isWorking: !isSettled,
      isExpandable: item.kind === 'reasoning' && item.text.trim() !== '',
    }
  }

  function toolAct(item: ToolItem): Act {
    const { segment, state } = item
    const tool = getToolRegistryEntry(segment.toolName)
    const evidence = buildToolEvidence(segment, state)
    const receipt = evidence.kind === 'receipt' ? evidence.receipt : null
    const title = toolLabel(toolStatusLabel(segment, state), segment.toolName)
    const subject = toolPrimaryInput(segment)
    // Failure outranks the family: a Brain call that ended in an error or was interrupted gets the
    // failed tone, not the brain one.
    const familyTone = tool.family === 'brain' ? 'brain' : 'plain'
    return {
      key: item.key,
      kind: 'tool',
      item,
      title,
      subject,
      caption: subject ? `${title} · ${subject}` : title,
      shortLabel: receipt?.brainName ?? subject ?? title,
      tally: evidenceTally(evidence),
      receiptText: receipt && receiptLabel(receipt),
      tool,
      evidence,
      tone: state === 'error' || state === 'interrupted' ? 'failed' : familyTone,
      isWorking: isToolBusy(state),
      isExpandable: isExpandableEvidence(evidence),
    }
  }

  return computed(() => items().map((item) => (item.kind === 'tool' ? toolAct(item) : thoughtAct(item))))
}
