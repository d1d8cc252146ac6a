import { Extension } from '@tiptap/core'
import { Document } from '@tiptap/extension-document'
import { HardBreak } from '@tiptap/extension-hard-break'
import { Paragraph } from '@tiptap/extension-paragraph'
import { Text } from '@tiptap/extension-text'
import { UndoRedo } from '@tiptap/extensions'

/** Plain text only: paragraphs, line breaks and undo. */
export const plainTextKit = Extension.create({
  name: 'plainText',
  addExtensions: () => [Document, Paragraph, Text, HardBreak, UndoRedo],
})
