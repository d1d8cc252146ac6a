import { expect, it } from 'vitest'
import { starsUsageMeter } from './starsUsageMeter'

it.each([
  [
    { initialStars: 100, availableStars: 130, extraStars: 50 },
    { cycleRemaining: 80, totalStars: 130, cyclePercentage: 80, runwayPercentage: 100, extraPercentage: 20 },
  ],
  [
    { initialStars: 0, availableStars: 0, extraStars: 10 },
    { runwayPercentage: 100, hasCycleData: false, isHalfOrLess: false, isCritical: false },
  ],
  [
    { initialStars: 100, availableStars: 20, extraStars: 20 },
    { isSpendingExtras: true, isCritical: true },
  ],
  [
    { initialStars: 100, availableStars: -1, extraStars: -4 },
    { totalStars: 0, isSpendingExtras: false },
  ],
])('the meter reads %j', (balance, figures) => {
  expect(starsUsageMeter(balance)).toMatchObject(figures)
})
