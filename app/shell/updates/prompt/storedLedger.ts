/*
 * Exposes the update ledger as a ref that parses device storage anew on each read. Missing or
 * malformed text reads as null, the same as never having asked.
 */
import { customRef } from 'vue'
import { deviceStorage } from '@/foundation/preferences/storage'
import { type AppUpdateLedger, readUpdateLedger } from './updateLedger'

export const UPDATE_LEDGER_KEY = 'ombrix:app-update'

/** Stored per device, so it is kept after a sign-out. */
export const storedLedger = customRef<AppUpdateLedger | null>((track, trigger) => ({
  get() {
    track()
    try {
      return readUpdateLedger(JSON.parse(deviceStorage.read(UPDATE_LEDGER_KEY) ?? 'null'))
    } catch {
      return null
    }
  },
  set(ledger) {
    // Null is passed on as it is, not as JSON text.
    deviceStorage.write(UPDATE_LEDGER_KEY, ledger && JSON.stringify(ledger))
    trigger()
  },
}))
