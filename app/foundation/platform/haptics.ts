type Impact = { kind: 'impact'; style: 'LIGHT' | 'MEDIUM' | 'HEAVY' }
type Notification = { kind: 'notification'; type: 'SUCCESS' | 'WARNING' | 'ERROR' }
export type HapticPattern = Impact | Notification | { kind: 'selection' }

const impact = (style: Impact['style']): HapticPattern => ({ kind: 'impact', style })
const notification = (type: Notification['type']): HapticPattern => ({ kind: 'notification', type })
const both = (pattern: HapticPattern) => ({ ios: pattern, android: pattern })

interface HapticRow {
  ios: HapticPattern
  android: HapticPattern
  /** Ends that event's quiet period. */
  wakes?: string
  quiets?: { event: string; ms: number }
}

export const HAPTIC_EVENTS = {
  tap: both(impact('LIGHT')),
  select: { ios: { kind: 'selection' }, android: impact('LIGHT') },
  toggle: both(impact('LIGHT')),
  send: { ...both(impact('LIGHT')), wakes: 'streamDone' },
  // Suppresses the feedback for the end of an answer that the user has stopped.
  stop: { ...both(impact('MEDIUM')), quiets: { event: 'streamDone', ms: 5000 } },
  longPress: both(impact('MEDIUM')),
  drawer: both(impact('LIGHT')),
  streamDone: both(impact('MEDIUM')),
  success: both(notification('SUCCESS')),
  warning: both(notification('WARNING')),
  error: both(notification('ERROR')),
} satisfies Record<string, HapticRow>

export type HapticEvent = keyof typeof HAPTIC_EVENTS

export const isHapticEvent = (value: unknown): value is HapticEvent =>
  typeof value === 'string' && Object.hasOwn(HAPTIC_EVENTS, value)

export interface HapticBridge {
  impact(style: Impact['style']): Promise<void>
  notification(type: Notification['type']): Promise<void>
  selectionStart(): Promise<void>
  selectionChanged(): Promise<void>
  selectionEnd(): Promise<void>
}

export interface HapticOptions {
  platform: 'ios' | 'android'
  bridge: HapticBridge
  isEnabled: () => boolean
  isVisible: () => boolean
  now?: () => number
}

const MIN_GAP_MS = 50

export type HapticPlayer = Record<HapticEvent, () => void> & {
  play(event: string): void
  selectionStart(): void
  selectionChanged(): void
  selectionEnd(): void
}

export function createHapticPlayer({
  platform,
  bridge,
  isEnabled,
  isVisible,
  now = () => performance.now(),
}: HapticOptions): HapticPlayer {
  let lastPulse = Number.NEGATIVE_INFINITY
  let isSelecting = false
  const quietUntil = new Map<string, number>()

  /** Never throws and is never awaited. */
  async function send(...calls: (() => Promise<void>)[]) {
    try {
      for (const call of calls) await call()
    } catch {}
  }

  const hasGap = () => now() - lastPulse >= MIN_GAP_MS

  function play(event: string) {
    if (!isHapticEvent(event)) return
    const row: HapticRow = HAPTIC_EVENTS[event]
    if (row.wakes) quietUntil.delete(row.wakes)
    const isQuiet = (quietUntil.get(event) ?? Number.NEGATIVE_INFINITY) > now()
    if (!isEnabled() || !isVisible() || isQuiet || !hasGap()) return

    quietUntil.delete(event)
    lastPulse = now()
    if (row.quiets) quietUntil.set(row.quiets.event, lastPulse + row.quiets.ms)
    const pattern = row[platform]
    if (pattern.kind === 'impact') void send(() => bridge.impact(pattern.style))
    else if (pattern.kind === 'notification') void send(() => bridge.notification(pattern.type))
    else if (isSelecting) void send(bridge.selectionChanged)
    else void send(bridge.selectionStart, bridge.selectionChanged, bridge.selectionEnd)
  }

  const shortcuts = Object.fromEntries(Object.keys(HAPTIC_EVENTS).map((event) => [event, () => play(event)]))
  return {
    ...(shortcuts as Record<HapticEvent, () => void>),
    play,
    selectionStart() {
      if (!isEnabled()) return
      isSelecting = true
      void send(bridge.selectionStart)
    },
    selectionChanged() {
      if (!isSelecting || !isEnabled() || !isVisible() || !hasGap()) return
      lastPulse = now()
      void send(platform === 'ios' ? bridge.selectionChanged : () => bridge.impact('LIGHT'))
    },
    selectionEnd() {
      if (!isSelecting) return
      isSelecting = false
      void send(bridge.selectionEnd)
    },
  }
}
