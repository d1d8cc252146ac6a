import { maskPersonalInfo } from '@/foundation/preferences/useHidePersonalInfo'
import { withDrawings } from './withDrawings'

/** A workspace's initials on a plain ground, of a disguised name on a shared screen. Ask inside a computed value: it may arrive later. */
export function useDicebearWorkspaceAvatar(name: string): string {
  return withDrawings((kit) => kit.drawWorkspace(maskPersonalInfo(name)))
}
