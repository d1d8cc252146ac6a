import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'

const OPENED_PANEL = '[aria-haspopup][aria-expanded="true"]'

/** On touch screens the focus would open the keyboard over what one came to read; elsewhere it would close a panel that one has just opened. */
export const canAutofocusComposer = () =>
  !useCoarsePointer().value && !document.activeElement?.matches(OPENED_PANEL)
