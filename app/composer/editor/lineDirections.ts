import type { Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'
import { Decoration, DecorationSet } from '@tiptap/pm/view'
import { Extension } from '@tiptap/vue-3'
import { useLocale } from '@/foundation/i18n/i18n'
import { splitLine, type TextRun } from '@/ui/text/splitRuns'
import { type Direction, textDirection } from '@/ui/text/textDirection'

const isWebKit = navigator.vendor.startsWith('Apple')

/** Applies the same bidi handling as in sent messages. */
export const lineDirections = Extension.create({
  name: 'lineDirections',
  addProseMirrorPlugins: () => [
    new Plugin({
      key: new PluginKey('lineDirections'),
      props: {
        decorations({ doc, selection }) {
          const found: Decoration[] = []
          const { dir } = useLocale().locale.value
          const around = textDirection(textOf(doc), dir) ?? dir
          doc.forEach((paragraph, at) => {
            const text = textOf(paragraph)
            const decorate = (attributes: Record<string, string>) =>
              found.push(Decoration.node(at, at + paragraph.nodeSize, attributes))
            // Without a word or number it stays on the interface's side.
            if (!/[\p{L}\p{Nd}]/u.test(text)) decorate({ class: 'empty' })
            else found.push(...decorateRuns(runsOf(paragraph, around), at + 1))
            // Safari moves the caret in the direction of the paragraph, not in that of the line.
            const line = isWebKit && lineAt(text, selection.head - at - 1)
            if (line) decorate({ style: `direction: ${textDirection(line, around) ?? around}` })
          })
          return DecorationSet.create(doc, found)
        },
      },
    }),
  ],
})

/** ProseMirror nodes are immutable, so only the edited paragraph is recomputed. */
const knownRuns = { ltr: new WeakMap<Node, TextRun[]>(), rtl: new WeakMap<Node, TextRun[]>() }

function runsOf(paragraph: Node, around: Direction): TextRun[] {
  const known = knownRuns[around].get(paragraph)
  if (known) return known
  const lines = textOf(paragraph).split(/(?=\n)/)
  const runs = lines.flatMap((line) => splitLine(line, around))
  knownRuns[around].set(paragraph, runs)
  return runs
}

/** Leaf nodes count as one character in positions. */
const textOf = (node: Node) =>
  node.textBetween(0, node.content.size, '\n', ({ type }) => (type.name === 'hardBreak' ? '\n' : '\ufffc'))

/** The line in which the caret stands, if it's in this text. */
function lineAt(text: string, caret: number): string | undefined {
  if (caret < 0 || caret > text.length) return
  const start = text.slice(0, caret).lastIndexOf('\n') + 1
  return text.slice(start).split('\n', 1)[0]
}

function decorateRuns(runs: TextRun[], start: number): Decoration[] {
  let at = start
  return runs.flatMap(({ text, class: kind }) => {
    at += text.length
    return kind ? Decoration.inline(at - text.length, at, { class: kind }) : []
  })
}
