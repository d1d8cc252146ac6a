import './benchText.css'
import { type Editor, Extension, type Extensions, type JSONContent } from '@tiptap/core'
import { CharacterCount, Placeholder } from '@tiptap/extensions'
import { useEditor } from '@tiptap/vue-3'

export interface ChatInputSnapshot {
  text: string
  html: string
  json: JSONContent
}

interface Options {
  extensions: Extensions
  content?: JSONContent | null
  placeholder: string
  characterLimit: number
  onUpdate: (editor: Editor) => void
  onSend: (editor: Editor) => void
}

/** What both inputs share: placeholder, character limit, and Enter to send. */
export function useBenchEditor({
  extensions,
  content,
  placeholder,
  characterLimit,
  onUpdate,
  onSend,
}: Options) {
  const enterToSend = Extension.create({
    name: 'enterToSend',
    addKeyboardShortcuts: () => ({
      Enter({ editor: { view } }) {
        // An Enter that ends a composition belongs to the input method.
        if (view.composing) return false
        send()
        return true
      },
    }),
  })

  const editor = useEditor({
    content,
    extensions: [
      ...extensions,
      Placeholder.configure({ placeholder }),
      CharacterCount.configure({ limit: characterLimit }),
      enterToSend,
    ],
    editorProps: {
      attributes: {
        role: 'textbox',
        'aria-multiline': 'true',
        'aria-label': placeholder,
        class: 'bench-text',
      },
    },
    onUpdate: (change) => onUpdate(change.editor),
  })

  function send() {
    if (!editor.value || editor.value.isEmpty) return
    onSend(editor.value)
    editor.value.chain().clearContent(true).focus().run()
  }

  return { editor, send }
}
