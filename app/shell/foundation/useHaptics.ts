import { phoneShell } from './phoneShell'

const impact = (style: 'LIGHT' | 'MEDIUM') => () => void phoneShell()?.haptics.impact(style)
const notice = (type: 'SUCCESS' | 'WARNING' | 'ERROR') => () => void phoneShell()?.haptics.notification(type)

/** The phone's touch feedback; silent everywhere else. */
export function useHaptics() {
  return {
    tap: impact('LIGHT'),
    toggle: impact('LIGHT'),
    longPress: impact('MEDIUM'),
    success: notice('SUCCESS'),
    warning: notice('WARNING'),
    error: notice('ERROR'),
  }
}
