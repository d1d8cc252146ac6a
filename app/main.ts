import './main.css'
import { untilLoaded } from './foundation/loading/untilLoaded'

// Installs the doubles before any module checks the platform.
if (__DOUBLES__)
  await import('./foundation/doubles/installDoubles').then((doubles) => doubles.installDoubles())

const isOldBrowser = !URL.canParse || !AbortSignal.any || !Element.prototype.checkVisibility
const fallbacks = isOldBrowser && untilLoaded(() => import('./foundation/loading/missingFunctions'))
const { start } = await untilLoaded(() => import('./start'))
await fallbacks
await start()
