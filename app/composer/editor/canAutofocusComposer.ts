import { isDialogLoading } from '@/foundation/loading/lateComponent'
import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'

const OPENED_TRIGGER = '[aria-haspopup][aria-expanded="true"]'
const OPENED_PANEL = ':is([role="dialog"], [role="alertdialog"])[data-state="open"]:not([data-coach-popover])'

/**
 * Not on touch screens, where it would open the keyboard, nor while a panel is open, which it would close, or is still
 * loading.
 */
export const canAutofocusComposer = () =>
  !useCoarsePointer().value &&
  !isDialogLoading() &&
  !document.activeElement?.matches(OPENED_TRIGGER) &&
  !document.querySelector(OPENED_PANEL)
