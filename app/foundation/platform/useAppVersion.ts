import { type Ref, ref } from 'vue'
import { runtimeConfig } from '../runtime/runtimeConfig'
import { phoneShell } from './phoneShell'

let shared: Ref<string | undefined> | undefined

/** In the phone shell, the version of the installed package, read once. */
export function useAppVersion(): { version: Ref<string | undefined> } {
  shared ??= readVersion()
  return { version: shared }
}

function readVersion() {
  const configured = String(runtimeConfig().APP_VERSION ?? '')
  const phone = phoneShell()
  if (!phone) return ref<string | undefined>(configured)
  const version = ref<string>()
  phone.app.getInfo().then(
    (info) => {
      version.value = info.version || configured
    },
    () => {
      version.value = configured
    },
  )
  return version
}
