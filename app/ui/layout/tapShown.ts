import { framePainted } from '@/foundation/platform/framePainted'
import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'
import { usesMouse } from './usesMouse'

/**
 * Waits for the frame that shows a tap as heard, before what takes a slow phone longer. After a mouse or a key there is
 * no wait, in which the next letter would go to the old page.
 */
export async function tapShown() {
  if (useCoarsePointer().value && usesMouse()) await framePainted()
}
