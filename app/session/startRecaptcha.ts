import { runtimeConfig } from '../shell/foundation/runtimeConfig'
import type { StartStep } from '../shell/foundation/StartStep'
import { provideService } from '../shell/foundation/services'
import { RecaptchaManager } from './botCheck/recaptchaManager'

declare module '../shell/foundation/services' {
  interface AppServices {
    $recaptcha: RecaptchaManager
  }
}

export const startRecaptcha: StartStep = () => {
  const siteKey: unknown = runtimeConfig().RECAPTCHA_SITE_KEY
  provideService('$recaptcha', new RecaptchaManager(typeof siteKey === 'string' ? siteKey : ''))
}
