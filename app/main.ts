import './main.css'
import { loadWithRetry } from './foundation/loading/loadWithRetry'

// Installs the doubles before any module checks the platform.
if (__DOUBLES__)
  await import('./foundation/doubles/installDoubles').then((doubles) => doubles.installDoubles())

const isOldBrowser = !URL.canParse || !AbortSignal.any || !Element.prototype.checkVisibility
const fallbacks = isOldBrowser && loadWithRetry(() => import('./foundation/loading/missingFunctions'))
const { start } = await loadWithRetry(() => import('./start'))
await fallbacks
await start()
