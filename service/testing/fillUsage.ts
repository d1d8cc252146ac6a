import { daysAgo } from '../seeds/daysAgo'
import type { Store } from '../store'
import { recordUsage } from '../usage'

/** Usage records spread over the last 89 days. */
export function fillUsage(store: Store, { uid, records }: { uid: string; records: number }) {
  store.transaction(() => {
    for (let index = 0; index < records; index++) {
      recordUsage(store, uid, `Model ${index % 7}`, index % 2000, new Date(daysAgo((index / records) * 89)))
    }
  })
}
