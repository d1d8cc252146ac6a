import { expect, test } from 'vitest'
import { classifyDrawerGesture, type DrawerDirection, type ScrollRange } from './classifyDrawerGesture'

const list = (position: number, max = 400): ScrollRange => ({ position, min: 0, max })
const rightToLeftRail = (position: number): ScrollRange => ({ position, min: -300, max: 0 })

test.each<[string, DrawerDirection, number, number, ScrollRange[], string | undefined]>([
  ['too short', 'bottom', 3, 3, [], undefined],
  ['a tie counts as across', 'bottom', 5, 5, [], 'scroll cross-axis'],
  ['down at the top', 'bottom', 1, 4, [list(0)], 'drag pull-at-edge'],
  ['down one pixel below the top', 'bottom', 0, 4, [list(1)], 'drag pull-at-edge'],
  ['down two pixels below the top', 'bottom', 0, 4, [list(2)], 'scroll content-scrolls'],
  ['down with only the inner list scrolled', 'bottom', 0, 9, [list(40), list(0)], 'scroll content-scrolls'],
  ['up over a list', 'bottom', 0, -6, [list(0)], 'scroll open-direction'],
  ['up over text that fits', 'bottom', 0, -6, [list(0, 1)], 'drag static-body'],
  ['up closes a top drawer at the list’s end', 'top', 0, -6, [list(400)], 'drag pull-at-edge'],
  ['up in a top drawer before the end', 'top', 0, -6, [list(300)], 'scroll content-scrolls'],
  ['left closes a left drawer', 'left', -5, 1, [], 'drag pull-at-edge'],
  ['a right-to-left rail at its end', 'right', 6, 0, [rightToLeftRail(-299)], 'drag pull-at-edge'],
  ['a right-to-left rail at its start', 'right', 6, 0, [rightToLeftRail(0)], 'scroll content-scrolls'],
])('%s', (_, direction, dx, dy, scrollers, expected) => {
  const decision = classifyDrawerGesture(direction, dx, dy, scrollers)
  expect(decision && `${decision.mode} ${decision.reason}`).toBe(expected)
})
