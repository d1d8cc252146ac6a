import './main.css'
import { untilLoaded } from './foundation/loading/untilLoaded'

// The doubles of phone and desktop shell stand on the window before any module asks where it runs.
if (__DOUBLES__)
  await import('./foundation/doubles/installDoubles').then((doubles) => doubles.installDoubles())

const isOldBrowser = !URL.canParse || !AbortSignal.any || !Element.prototype.checkVisibility
const fallbacks = isOldBrowser && untilLoaded(() => import('./foundation/loading/missingFunctions'))
const { start } = await untilLoaded(() => import('./start'))
await fallbacks
await start()
