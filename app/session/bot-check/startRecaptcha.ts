import { runtimeConfig } from '@/foundation/runtime/runtimeConfig'
import type { StartStep } from '@/foundation/runtime/StartStep'
import { provideService } from '@/foundation/runtime/services'
import { RecaptchaManager } from './recaptchaManager'

declare module '@/foundation/runtime/services' {
  interface AppServices {
    $recaptcha: RecaptchaManager
  }
}

export const startRecaptcha: StartStep = () => {
  const siteKey: unknown = runtimeConfig().RECAPTCHA_SITE_KEY
  provideService('$recaptcha', new RecaptchaManager(typeof siteKey === 'string' ? siteKey : ''))
}
