import { whenever } from '@vueuse/core'
import { useTemplateRef } from 'vue'

/**
 * For the two buttons that open and close a folder, with the id as `data-folder-button`. Used by key, each hands
 * the focus to the other.
 */
export function useFolderButton(folderId: string | null) {
  const button = useTemplateRef<HTMLElement>('folderButton')
  const opener = document.activeElement
  if (folderId && opener?.matches(`[data-folder-button="${CSS.escape(folderId)}"]:focus-visible`)) {
    whenever(button, (element) => element.focus(), { once: true, flush: 'post' })
  }
}
