import { type Ref, ref } from 'vue'
import { createHapticPlayer, HAPTIC_EVENTS, type HapticPlayer } from '../platform/haptics'
import { phoneShell } from '../platform/phoneShell'
import { usePreference } from './preferences'

type Haptics = HapticPlayer & { enabled: Ref<boolean>; isSupported: boolean }

let shared: Haptics | undefined

/** Haptic feedback. Does nothing outside the phone shell. */
export function useHaptics(): Haptics {
  shared ??= createShared()
  return shared
}

function createShared(): Haptics {
  const phone = phoneShell()
  if (!phone) return silentPlayer()
  const enabled = usePreference('hapticFeedback')
  const player = createHapticPlayer({
    platform: phone.platform,
    bridge: phone.haptics,
    isEnabled: () => enabled.value,
    isVisible: () => document.visibilityState === 'visible',
  })
  return { ...player, enabled, isSupported: true }
}

function silentPlayer(): Haptics {
  const names = [...Object.keys(HAPTIC_EVENTS), 'play', 'selectionStart', 'selectionChanged', 'selectionEnd']
  const silent = Object.fromEntries(names.map((name) => [name, () => {}])) as unknown as HapticPlayer
  return { ...silent, enabled: ref(true), isSupported: false }
}
