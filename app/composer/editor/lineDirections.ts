import type { Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { Extension } from '@tiptap/vue-3'
import { useLocale } from '@/foundation/i18n/i18n'
import { splitLine, type TextRun } from '@/ui/text/splitRuns'

/** Applies the same bidi handling as in sent messages. */
export const lineDirections = Extension.create({
  name: 'lineDirections',
  addProseMirrorPlugins: () => [
    new Plugin({
      key: new PluginKey('lineDirections'),
      props: {
        decorations({ doc }) {
          const found: Decoration[] = []
          doc.forEach((paragraph, at) => {
            if (/[\p{L}\p{Nd}]/u.test(textOf(paragraph)))
              found.push(...decorateRuns(runsOf(paragraph), at + 1))
            // Without a word or number it stays on the interface's side.
            else found.push(Decoration.node(at, at + paragraph.nodeSize, { class: 'empty' }))
          })
          return DecorationSet.create(doc, found)
        },
      },
    }),
  ],
})

/** ProseMirror nodes are immutable, so only the edited paragraph is recomputed. */
const knownRuns = new WeakMap<Node, TextRun[]>()

function runsOf(paragraph: Node): TextRun[] {
  const known = knownRuns.get(paragraph)
  if (known) return known
  const { dir } = useLocale().locale.value
  const lines = textOf(paragraph).split(/(?=\n)/)
  const runs = lines.flatMap((line) => splitLine(line, dir))
  knownRuns.set(paragraph, runs)
  return runs
}

/** Leaf nodes count as one character in positions. */
const textOf = (paragraph: Node) =>
  paragraph.textBetween(0, paragraph.content.size, null, ({ type }) =>
    type.name === 'hardBreak' ? '\n' : '\ufffc',
  )

function decorateRuns(runs: TextRun[], start: number): Decoration[] {
  let at = start
  return runs.flatMap(({ text, class: kind }) => {
    at += text.length
    return kind ? Decoration.inline(at - text.length, at, { class: kind }) : []
  })
}
