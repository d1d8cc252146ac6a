import { Fragment, type Schema, Slice } from '@tiptap/pm/model'
import { Plugin, PluginKey, Selection } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { Extension } from '@tiptap/vue-3'
import { countMentions } from './singleMention'

/** Set by ProseMirror on copied content. */
const OWN_MARK = 'data-pm-slice'

/**
 * Inserts text from elsewhere verbatim, pasted or dropped. Content copied from this editor keeps its mention, unless
 * there is one already.
 */
export const plainPaste = Extension.create({
  name: 'plainPaste',
  addProseMirrorPlugins: () => [
    new Plugin({
      key: new PluginKey('plainPaste'),
      props: {
        clipboardTextParser: (text, _context, _isPlain, view) => sliceOfLines(view.state.schema, text),
        // Inserts copied paragraphs into the current line instead of below it.
        transformPasted: ({ content }) => (content.size ? new Slice(content, 1, 1) : Slice.empty),
        handlePaste: (view, { clipboardData }, slice) => pastePlain(view, clipboardData, slice),
        handleDOMEvents: {
          // Phone keyboards insert copied text as typed. The browser would leave the caret inside the last line.
          beforeinput(view, event) {
            if (event.inputType !== 'insertText' || !event.data?.includes('\n')) return false
            event.preventDefault()
            return view.pasteText(event.data)
          },
        },
        handleDrop(view, { dataTransfer, clientX: left, clientY: top }, slice) {
          const place = view.posAtCoords({ left, top })
          if (view.dragging || !place) return false
          const { tr } = view.state
          view.dispatch(tr.setSelection(Selection.near(tr.doc.resolve(place.pos))))
          view.focus()
          return pastePlain(view, dataTransfer, slice)
        },
      },
    }),
  ],
})

function pastePlain(view: EditorView, data: DataTransfer | null, slice: Slice) {
  const text = data?.getData('text/plain')
  if (!text) return false
  const isOwn = data?.getData('text/html').includes(OWN_MARK)
  if (isOwn && countMentions(view.state.tr.replaceSelection(slice).doc) <= 1) return false
  return view.pasteText(text)
}

function sliceOfLines(schema: Schema, text: string): Slice {
  const lines = text.split(/\r\n?|\n/)
  const paragraphs = lines.map((line) =>
    schema.nodes.paragraph!.create(null, line ? schema.text(line) : null),
  )
  return new Slice(Fragment.from(paragraphs), 1, 1)
}
