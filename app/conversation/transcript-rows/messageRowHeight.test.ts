import { expect, test } from 'vitest'
import { estimateMessageRowHeight, type MessageRowShape } from './messageRowHeight'

const shape = (fields: Partial<MessageRowShape>): MessageRowShape => ({
  role: 'USER',
  content: 'hello',
  columnWidth: 720,
  attachmentCount: 0,
  reactionCount: 0,
  isFirstInGroup: false,
  isLastInGroup: false,
  hasActionsRow: false,
  hasInlineError: false,
  ...fields,
})

const assistantContent = {
  reasoningCount: 1,
  toolCount: 2,
  textBreakCount: 1,
  attachmentCount: 1,
  councilStepCount: 0,
  researchStepCount: 0,
  brainReceiptCount: 0,
  hasImageStrip: false,
  showsThinking: false,
}

test.each([
  ['one line', shape({}), 23 + 24 + 4],
  [
    'a whole group with actions',
    shape({ isFirstInGroup: true, isLastInGroup: true, hasActionsRow: true }),
    23 + 24 + 26 + 44 + 12,
  ],
  ['a long message, collapsed', shape({ content: 'x\n'.repeat(501) }), 288 + 52 + 24 + 4],
  [
    'three attachments and six reactions',
    shape({ attachmentCount: 3, reactionCount: 6 }),
    23 + 24 + 400 + 60 + 4,
  ],
  [
    'an answer that thought and used tools',
    shape({ role: 'ASSISTANT', assistantContent }),
    23 + 39 + 90 + 6 + 200 + 4,
  ],
  [
    'a failed answer',
    shape({ role: 'ASSISTANT', hasInlineError: true, isLastInGroup: true }),
    23 + 39 + 56 + 12,
  ],
  ['wrapped lines', shape({ role: 'ASSISTANT', content: `${'x'.repeat(103)}\n\ny` }), 4 * 23 + 39 + 4],
])('%s', (_, input, height) => {
  expect(estimateMessageRowHeight(input)).toBe(height)
})
