import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'

const OPENED_PANEL = '[aria-haspopup][aria-expanded="true"]'

/**
 * Not on touch screens, where it would open the keyboard, nor while a panel is open, which it would close.
 */
export const canAutofocusComposer = () =>
  !useCoarsePointer().value && !document.activeElement?.matches(OPENED_PANEL)
