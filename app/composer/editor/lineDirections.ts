import type { Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { Extension } from '@tiptap/vue-3'
import { useLocale } from '@/foundation/i18n/i18n'
import { splitLine } from '@/ui/text/splitRuns'

/** Shows what is written as it will stand in the message: each line in its direction, numbers and sums in order. */
export const lineDirections = Extension.create({
  name: 'lineDirections',
  addProseMirrorPlugins: () => [
    new Plugin({
      key: new PluginKey('lineDirections'),
      props: {
        decorations({ doc }) {
          const found: Decoration[] = []
          doc.forEach((paragraph, at) => {
            const text = paragraph.textBetween(0, paragraph.content.size, null, leafText)
            if (/\p{L}/u.test(text)) found.push(...decorateRuns(text, at + 1))
            // Without a letter a line has no direction of its own, and stays on the interface's side.
            else
              found.push(Decoration.node(at, at + paragraph.nodeSize, { class: text ? 'neutral' : 'empty' }))
          })
          return DecorationSet.create(doc, found)
        },
      },
    }),
  ],
})

/** One character, as a leaf counts for one in positions. */
const leafText = ({ type }: Node) => (type.name === 'hardBreak' ? '\n' : '\ufffc')

function decorateRuns(text: string, start: number): Decoration[] {
  let at = start
  return text.split(/(?=\n)/).flatMap((line) =>
    splitLine(line, useLocale().locale.value.dir).flatMap((run) => {
      at += run.text.length
      return run.class ? Decoration.inline(at - run.text.length, at, { class: run.class }) : []
    }),
  )
}
