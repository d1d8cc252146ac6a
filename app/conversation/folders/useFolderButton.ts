import { whenever } from '@vueuse/core'
import { useTemplateRef } from 'vue'
import { usesMouse } from '@/ui/layout/usesMouse'

/**
 * For the two buttons that open and close a folder, with the id as `data-folder-button`. Each hands the focus to
 * the other, unless a mouse has pressed it.
 */
export function useFolderButton(folderId: string | null) {
  const button = useTemplateRef<HTMLElement>('folderButton')
  const opener = document.activeElement
  if (folderId && !usesMouse() && opener?.matches(`[data-folder-button="${CSS.escape(folderId)}"]`)) {
    whenever(button, (element) => element.focus(), { once: true, flush: 'post' })
  }
}
