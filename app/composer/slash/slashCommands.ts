import { PluginKey, type Transaction } from '@tiptap/pm/state'
import { Suggestion } from '@tiptap/suggestion'
import { Extension } from '@tiptap/vue-3'
import { createSuggestionRenderer } from '../suggestions/suggestionRenderer'
import LateSlashMenu from './LateSlashMenu.vue'
import type { SlashCommand, SlashCommandLoader } from './SlashCommand'

const pluginKey = new PluginKey<{ active: boolean }>('slashCommands')
const FIRST_CHARACTER = 1
/** Marks the transaction that removes a chosen command's name, which nobody has typed. */
export const COMMAND_CHOSEN = 'commandChosen'

/** Typing `/` as the first character opens the menu of commands. */
export const slashCommands = (loadCommands: SlashCommandLoader) =>
  Extension.create({
    name: 'slashCommands',
    // Handles Enter and arrow keys before the editor.
    priority: 101,
    addProseMirrorPlugins() {
      return [
        Suggestion<never, SlashCommand>({
          editor: this.editor,
          pluginKey,
          char: '/',
          allow: ({ range }) => range.from === FIRST_CHARACTER,
          shouldShow: ({ editor, transaction }) =>
            pluginKey.getState(editor.state)?.active || isTyping(transaction),
          command({ editor, range, props: chosen }) {
            editor.chain().setMeta(COMMAND_CHOSEN, true).deleteRange(range).run()
            chosen.run()
          },
          render: createSuggestionRenderer(LateSlashMenu, pluginKey, { loadCommands }),
        }),
      ]
    },
  })

/** False for pasted, dropped or restored text. */
const isTyping = (transaction: Transaction) =>
  transaction.docChanged && !transaction.getMeta('uiEvent') && transaction.getMeta('addToHistory') !== false
