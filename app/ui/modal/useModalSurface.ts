import { injectDialogRootContext } from 'reka-ui'
import { watch } from 'vue'
import { buttonOfMenu } from './buttonOfMenu'
import { surfaceListeners } from './surfaceListeners'

/** Shared behaviour of dialogs, sheets and drawers. Returns the panel's listeners. */
export function useModalSurface() {
  const dialog = injectDialogRootContext()
  // The menu item that opened the dialog is gone, so the focus returns to the menu's button.
  watch(
    dialog.open,
    (open) => {
      const opener = open ? buttonOfMenu(document.activeElement) : undefined
      if (opener) dialog.triggerElement.value = opener
    },
    { immediate: true, flush: 'sync' },
  )
  return { ...surfaceListeners, onOpenAutoFocus: restOnPanel }
}

/** When the page itself opens with a dialog, browsers draw a focus ring around its first control, also on phones. */
function restOnPanel(event: Event) {
  if (navigator.userActivation?.hasBeenActive !== false) return
  event.preventDefault()
  ;(event.target as HTMLElement).focus()
}
