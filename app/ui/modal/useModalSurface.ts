import { injectDialogRootContext } from 'reka-ui'
import { watch } from 'vue'
import { surfaceListeners } from './surfaceListeners'

/** What dialogs, sheets and drawers share. Gives the listeners for their panel. */
export function useModalSurface() {
  const dialog = injectDialogRootContext()
  // The item that opened the dialog goes with its menu, so the focus returns to the menu's button.
  watch(
    dialog.open,
    (open) => {
      const opener = open ? buttonOfMenu(document.activeElement) : undefined
      if (opener) dialog.triggerElement.value = opener
    },
    { immediate: true, flush: 'sync' },
  )
  return surfaceListeners
}

function buttonOfMenu(element: Element | null): HTMLElement | undefined {
  const label = element?.closest('[role="menu"]')?.getAttribute('aria-labelledby')
  const button = label ? document.getElementById(label) : null
  // The button of a submenu lies in a menu itself.
  return button ? (buttonOfMenu(button) ?? button) : undefined
}
