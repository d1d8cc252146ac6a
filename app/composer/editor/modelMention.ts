import Mention from '@tiptap/extension-mention'
import { PluginKey } from '@tiptap/pm/state'
import { getModelCompanyIcon } from '@/models/catalogue/modelRecords'
import { getAutoModelMeta } from '@/models/marks/autoModelMarks'
import { createSuggestionRenderer } from '../suggestions/suggestionRenderer'
import ChatComposerMentionList from './ChatComposerMentionList.vue'

const suggestionKey = new PluginKey('modelMention')

/** `@` opens the model list. The selected model is inserted as a chip. */
export const modelMention = Mention.extend({
  addAttributes() {
    return {
      ...this.parent?.(),
      company: {
        default: null,
        parseHTML: (element) => element.getAttribute('data-company'),
        renderHTML: ({ company }) => (company ? { 'data-company': company } : {}),
      },
    }
  },
}).configure({
  deleteTriggerWithBackspace: true,
  renderText: () => '',
  renderHTML({ node }) {
    const { id, label, company } = node.attrs
    const mark = getAutoModelMeta(id)
    const icon = mark
      ? ['span', { class: `mention-icon-glyph ${mark.icon}`, 'aria-hidden': 'true' }]
      : [
          'img',
          {
            class: 'mention-icon-img light:invert',
            alt: '',
            src: `/models/${getModelCompanyIcon(company ?? 'Default')}.svg`,
          },
        ]
    return [
      'span',
      {
        class: 'mention',
        'data-type': 'mention',
        'data-id': id,
        'data-label': label,
        'data-company': company,
      },
      ['span', { class: 'mention-icon' }, icon],
      ['span', { class: 'mention-label' }, label || id],
    ]
  },
  suggestion: {
    char: '@',
    pluginKey: suggestionKey,
    items: () => [],
    render: createSuggestionRenderer(ChatComposerMentionList, suggestionKey),
  },
})
