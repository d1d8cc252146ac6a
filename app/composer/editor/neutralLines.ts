import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { Extension } from '@tiptap/vue-3'

/** Marks lines without a letter: they have no direction of their own and follow the interface. */
export const neutralLines = Extension.create({
  name: 'neutralLines',
  addProseMirrorPlugins: () => [
    new Plugin({
      key: new PluginKey('neutralLines'),
      props: {
        decorations({ doc }) {
          const lines: Decoration[] = []
          doc.forEach((line, at) => {
            if (!/\p{L}/u.test(line.textContent)) {
              lines.push(Decoration.node(at, at + line.nodeSize, { class: 'neutral' }))
            }
          })
          return DecorationSet.create(doc, lines)
        },
      },
    }),
  ],
})
