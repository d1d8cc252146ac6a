import { maskPersonalInfo } from '@/foundation/preferences/useHidePersonalInfo'
import { withDrawings } from './withDrawings'

/** A workspace's initials as an image. Call it in a computed value, since the drawing code loads later. */
export function useDicebearWorkspaceAvatar(name: string): string {
  return withDrawings((kit) => kit.drawWorkspace(maskPersonalInfo(name)))
}
