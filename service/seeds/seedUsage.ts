import type { Store } from '../store'
import { daysAgo } from './daysAgo'

const FEATURES = ['alder-4', 'AUTO', 'birch-2.5', 'AUTO', 'council:balanced-discussion', 'cedar-pro', null]

/** Ninety days, with quiet weekends, and some records that name no feature. */
export function seedUsage(store: Store, userId: string) {
  for (let index = 0; index < 260; index++) {
    const days = (index * 0.347) % 90
    if (new Date(daysAgo(days)).getDay() === 5) continue
    store.insert('usages', {
      id: crypto.randomUUID(),
      userId,
      featureName: FEATURES[index % FEATURES.length]!,
      usedStars: 3 + ((index * 7) % 19),
      createdAt: daysAgo(days),
    })
  }
}
