export const SINGLETON_NAMES = [
  'pending-route-change',
  'announcements',
  'conversation-stream-runtime',
  'safe-area-insets',
  'unsent-texts',
  'update-debug',
] as const

export type SingletonName = (typeof SINGLETON_NAMES)[number]

/** One value for the whole page, even when a module is loaded twice. */
export function singleton<T>(name: SingletonName, create: () => T): T {
  const key = Symbol.for(`ombrix:singleton:${name}`)
  const page = globalThis as unknown as Record<symbol, T>
  if (!(key in page)) page[key] = create()
  return page[key]!
}
