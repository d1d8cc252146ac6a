import './main.css'
import { loadWithRetry } from './foundation/loading/loadWithRetry'

// Not a top-level await: WebKit loops for ever when a reload interrupts one, and the tab hangs.
void main()

async function main() {
  // Installs the doubles before any module checks the platform.
  if (__DOUBLES__)
    await import('./foundation/doubles/installDoubles').then((doubles) => doubles.installDoubles())

  const isOldBrowser = !URL.canParse || !AbortSignal.any || !Element.prototype.checkVisibility
  const fallbacks = isOldBrowser && loadWithRetry(() => import('./foundation/loading/missingFunctions'))
  const { start } = await loadWithRetry(() => import('./start'))
  await fallbacks
  await start()
}
