import type { StarBalance } from '@api/records'
import { computed } from 'vue'
import { useActiveBalanceQuery } from './starBalance'

export function useStarsUsageMeter() {
  const { data } = useActiveBalanceQuery()
  return computed(() => data.value && starsUsageMeter(data.value))
}

/** Computes the remaining stars of the cycle and the extra stars, as counts and percentages. */
export function starsUsageMeter(balance: StarBalance) {
  const available = wholeStars(balance.availableStars)
  const extraStars = wholeStars(balance.extraStars)
  const cycleTotal = wholeStars(balance.initialStars)
  const cycleRemaining = available < extraStars ? available : available - extraStars
  const totalStars = cycleRemaining + extraStars
  const hasCycleData = cycleTotal > 0
  const hasExtraStars = extraStars > 0

  const percentOfCycle = (stars: number) => Math.min(100, Math.round((stars / cycleTotal) * 100))
  const cyclePercentage = hasCycleData ? percentOfCycle(cycleRemaining) : 0
  const runwayWithoutCycle = hasExtraStars ? 100 : 0
  const runwayPercentage = hasCycleData ? percentOfCycle(totalStars) : runwayWithoutCycle

  return {
    cycleRemaining,
    cycleTotal,
    extraStars,
    totalStars,
    hasCycleData,
    hasExtraStars,
    cyclePercentage,
    runwayPercentage,
    extraPercentage: Math.max(0, runwayPercentage - cyclePercentage),
    isSpendingExtras: hasCycleData && hasExtraStars && cycleRemaining <= 0,
    isHalfOrLess: hasCycleData && runwayPercentage <= 50,
    isCritical: hasCycleData && runwayPercentage <= 20,
  }
}

const wholeStars = (stars: number) => Math.max(0, Math.floor(stars))
