import { useCoarsePointer } from '@/foundation/platform/useCoarsePointer'

/**
 * Whether a `mousedown` comes from a mouse or a finger. Screen readers, voice and switch control send one too, in
 * Chromium without a click count, in other browsers without a pressed button. A finger may have none either.
 */
export const isMousePress = ({ detail, buttons }: MouseEvent) =>
  detail > 0 && (buttons > 0 || useCoarsePointer().value)
