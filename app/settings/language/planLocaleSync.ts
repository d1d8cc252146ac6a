import { DEFAULT_LOCALE } from '@/foundation/i18n/locales'
import { toLocaleCode } from '@/foundation/i18n/savedLocale'

interface LocaleSources {
  /** As the service stores it: a language tag, a code, or empty. */
  profile: string
  /** The code in the cookie, if it is one that is offered. */
  cookie: string | null
  current: string
}

interface LocaleSyncPlan {
  /** The code for the cookie and the interface. */
  adopt?: string
  /** The code for the profile, and why; each reason is acted on once per run. */
  save?: { code: string; reason: 'missing' | 'unsupported' }
}

/** The profile wins if it differs from the cookie. Otherwise a temporary language stays. */
export function planLocaleSync({ profile, cookie, current }: LocaleSources): LocaleSyncPlan {
  if (!profile) return { save: { code: current, reason: 'missing' } }
  const code = toLocaleCode(profile)
  if (!code) return { adopt: DEFAULT_LOCALE, save: { code: DEFAULT_LOCALE, reason: 'unsupported' } }
  return code === cookie ? {} : { adopt: code }
}
