import type { Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { findSuggestionMatch } from '@tiptap/suggestion'
import { Extension } from '@tiptap/vue-3'
import { modelMention } from './modelMention'

/** Allows only one mention per message, also when pasting. */
export const singleMention = (matchesModel: (query: string) => boolean) =>
  Extension.create({
    name: 'singleMention',
    addExtensions: () => [
      modelMention.configure({
        suggestion: {
          // Japanese input methods write a full-width `＠`.
          findSuggestionMatch: (trigger) =>
            findSuggestionMatch(trigger) ?? findSuggestionMatch({ ...trigger, char: '＠' }),
          // Japanese has no spaces between words. In addresses and in words like “niñ@s”, `@` follows a Latin letter.
          allowedPrefixes: null,
          allow: ({ state: { doc }, range: { from } }) =>
            countMentions(doc) === 0 && !/[\p{Script=Latin}\d_/]/u.test(doc.textBetween(from - 1, from)),
          allowSpaces: true,
          // Names of several words stay searchable; any other space ends the search.
          shouldShow: ({ query }) => !/\s/.test(query) || (!/^\s/.test(query) && matchesModel(query)),
        },
      }),
    ],
    addProseMirrorPlugins: () => [
      new Plugin({
        key: new PluginKey('singleMention'),
        filterTransaction: (transaction) => !transaction.docChanged || countMentions(transaction.doc) <= 1,
      }),
    ],
  })

export function countMentions(document: Node) {
  let count = 0
  document.descendants((node) => {
    if (node.type.name === 'mention') count++
  })
  return count
}
