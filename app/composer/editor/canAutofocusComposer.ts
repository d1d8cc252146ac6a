import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'

const OPENED_TRIGGER = '[aria-haspopup][aria-expanded="true"]'
const OPENED_PANEL = ':is([role="dialog"], [role="alertdialog"])[data-state="open"]:not([data-coach-popover])'

/** Not on touch screens, where it would open the keyboard, nor while a panel is open, which it would close. */
export const canAutofocusComposer = () =>
  !useCoarsePointer().value &&
  !document.activeElement?.matches(OPENED_TRIGGER) &&
  !document.querySelector(OPENED_PANEL)
