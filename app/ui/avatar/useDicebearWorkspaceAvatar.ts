import { withDrawings } from './withDrawings'

/** A workspace's initials on a plain ground. Ask inside a computed value: it may arrive later. */
export function useDicebearWorkspaceAvatar(name: string): string {
  return withDrawings((kit) => kit.drawWorkspace(name))
}
