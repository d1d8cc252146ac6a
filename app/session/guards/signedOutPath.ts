import { usePlatform } from '@/foundation/platform/usePlatform'

/** Where a person lands who is no longer signed in. */
export const signedOutPath = () => (usePlatform().isAppShell ? '/auth/sign-in' : '/')
