import type { EventProperties, ProductAnalytics } from './analyticsVendors'
import { createCallQueue } from './callQueue'

export const productAnalyticsQueue = createCallQueue<ProductAnalytics>()

/** Never throws. Calls are queued until the library has loaded, which needs a project key. */
export const productAnalyticsClient = {
  capture(event: string, properties?: EventProperties) {
    productAnalyticsQueue.run((library) => library.capture(event, properties))
  },
}
