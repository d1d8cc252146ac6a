import type { Component } from 'vue'
import ChatComposerBrainChip from '../brain/ChatComposerBrainChip.vue'
import type { ComposerContext } from '../composerContext'
import ChatComposerReasoningTool from '../reasoning/ChatComposerReasoningTool.vue'
import ChatComposerAskingToggle from './ChatComposerAskingToggle.vue'
import ChatComposerAttachmentTool from './ChatComposerAttachmentTool.vue'
import ChatComposerWebSearchTool from './ChatComposerWebSearchTool.vue'

export interface ComposerTool {
  id: 'attachments' | 'web-search' | 'asking' | 'reasoning' | 'brain'
  /** Takes `variant` (`bar` or `sheet`) and `showLabel`. */
  component: Component
  /** Pinned tools stay in the row on phones; the others move into the sheet. */
  placement: 'pinned' | 'sheet'
  visible?: (context: ComposerContext) => boolean
}

export const COMPOSER_TOOLS: ComposerTool[] = [
  { id: 'attachments', component: ChatComposerAttachmentTool, placement: 'pinned' },
  {
    id: 'reasoning',
    component: ChatComposerReasoningTool,
    placement: 'sheet',
    visible: ({ surface, effectiveAsking, mentionedModel, reasoning }) =>
      surface.value === 'chat' &&
      (effectiveAsking.value || mentionedModel.value !== undefined) &&
      reasoning.hasControl.value,
  },
  {
    id: 'brain',
    component: ChatComposerBrainChip,
    placement: 'pinned',
    visible: ({ surface }) => surface.value === 'chat',
  },
  {
    id: 'web-search',
    component: ChatComposerWebSearchTool,
    placement: 'sheet',
    visible: ({ surface }) => surface.value === 'council',
  },
  {
    id: 'asking',
    component: ChatComposerAskingToggle,
    placement: 'pinned',
    visible: ({ canChat }) => canChat.value,
  },
]

export const visibleTools = (context: ComposerContext) =>
  COMPOSER_TOOLS.filter(({ visible }) => visible?.(context) ?? true)
