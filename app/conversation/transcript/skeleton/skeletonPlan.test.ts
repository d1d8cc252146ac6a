import { describe, expect, test } from 'vitest'
import { hashText } from '@/foundation/runtime/hashText'
import { buildSkeletonPlan, createSkeletonRandom, skeletonItemHeight } from './skeletonPlan'

test('the published generators', () => {
  // FNV-1a of "a" and "foobar"; Mulberry32 from the first state.
  expect(hashText('a')).toBe(0xe40c292c)
  expect(hashText('foobar')).toBe(0xbf9cf968)
  expect(createSkeletonRandom('a').next()).toBe(0.621685681398958)
})

describe('plans', () => {
  const seeds = Array.from({ length: 200 }, (_, i) => `conversation-${i}`)

  test('the same seed draws the same plan, an empty one the default', () => {
    expect(buildSkeletonPlan({ seed: 'x' })).toEqual(buildSkeletonPlan({ seed: 'x' }))
    expect(buildSkeletonPlan({ seed: 'x' })).not.toEqual(buildSkeletonPlan({ seed: 'y' }))
    expect(buildSkeletonPlan({ seed: '' })).toEqual(buildSkeletonPlan({ seed: 'ombrix' }))
  })

  test('they fill the height and never pass it', () => {
    for (const seed of seeds) {
      const plan = buildSkeletonPlan({ seed, height: 900, multiUser: true })
      const height = plan.reduce((sum, item) => sum + skeletonItemHeight(item), 0)
      expect(height).toBeLessThanOrEqual(900)
      expect(height).toBeGreaterThan(900 - 250)
      expect(plan.filter((item) => item.kind === 'day').length).toBeLessThanOrEqual(1)
      expect(plan.findLast((item) => item.kind === 'user')?.isOwn).toBe(true)
    }
  })

  test('no room shows the smallest newest exchange alone; a number of turns is exact', () => {
    for (const seed of seeds) {
      const tiny = buildSkeletonPlan({ seed, height: 1 })
      expect(tiny.map((item) => item.kind)).toEqual(['user', 'assistant'])
      expect(tiny[0]).toMatchObject({ lines: [expect.any(Number)], attachments: 0 })
      const three = buildSkeletonPlan({ seed, turns: 3, height: 1 })
      expect(three.filter((item) => item.kind === 'assistant')).toHaveLength(3)
      expect(three.some((item) => item.kind === 'day')).toBe(false)
    }
  })
})
