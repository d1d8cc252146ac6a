// @vitest-environment happy-dom
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Component, nextTick } from 'vue'
import DotMatrixArcBeacon from '@/playground/dot-matrix/designs/DotMatrixArcBeacon.vue'
import DotMatrixBlockDrop from '@/playground/dot-matrix/designs/DotMatrixBlockDrop.vue'
import DotMatrixPulseLadder from '@/playground/dot-matrix/designs/DotMatrixPulseLadder.vue'
import DotMatrixSmileySpin from '@/playground/dot-matrix/designs/DotMatrixSmileySpin.vue'
import DotMatrixStrobeStack from '@/playground/dot-matrix/designs/DotMatrixStrobeStack.vue'
import DotMatrixAction from './DotMatrixAction.vue'
import DotMatrixEchoRing from './designs/DotMatrixEchoRing.vue'
import DotMatrixPlasmaVeil from './designs/DotMatrixPlasmaVeil.vue'
import DotMatrixRadarArc from './designs/DotMatrixRadarArc.vue'
import DotMatrixCometTrail3 from './designs-3x3/DotMatrixCometTrail3.vue'
import DotMatrixDrift3 from './designs-3x3/DotMatrixDrift3.vue'
import type { DotMatrixActionKind } from './dotMatrixActionLoaders'
import { glowLevel, opacityCurve } from './dotMatrixOpacity'

beforeEach(() => {
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
})

/** The dots' opacities, row by row. `-`: hidden, `~`: animated by CSS. */
function picture(figure: ReturnType<typeof mount>): string {
  const dots = figure.findAll('i').map((dot) => {
    if (dot.classes('dmx-inactive')) return '-'
    const { opacity } = (dot.element as HTMLElement).style
    return opacity ? String(Math.round(Number(opacity) * 100)) : '~'
  })
  const side = Math.sqrt(dots.length)
  return Array.from({ length: side }, (_, row) => dots.slice(row * side, (row + 1) * side).join(' ')).join(
    ' / ',
  )
}

const everywhere = (opacity: number) => Array(5).fill(Array(5).fill(opacity).join(' ')).join(' / ')

test.each<[string, Component, Record<string, unknown>, number | undefined, string]>([
  [
    'echo ring',
    DotMatrixEchoRing,
    {},
    undefined,
    '20 38 56 38 20 / 38 56 74 56 38 / 56 74 92 74 56 / 38 56 74 56 38 / 20 38 56 38 20',
  ],
  [
    'echo ring',
    DotMatrixEchoRing,
    { pattern: 'rings' },
    0,
    '- ~ ~ ~ - / ~ ~ ~ ~ ~ / ~ ~ - ~ ~ / ~ ~ ~ ~ ~ / - ~ ~ ~ -',
  ],
  ['drift', DotMatrixDrift3, {}, undefined, '44 21 0 / 66 44 21 / 88 66 44'],
  [
    'plasma veil',
    DotMatrixPlasmaVeil,
    {},
    undefined,
    '- 20 25 30 - / 76 8 8 8 35 / 71 8 16 8 40 / 66 8 8 8 45 / - 61 56 51 -',
  ],
  [
    'plasma veil',
    DotMatrixPlasmaVeil,
    {},
    0,
    '- 100 8 16 - / 78 8 8 8 26 / 56 8 16 8 40 / 36 8 8 8 56 / - 22 8 72 -',
  ],
  [
    'pulse ladder',
    DotMatrixPulseLadder,
    {},
    undefined,
    '8 8 14 22 31 / 8 8 8 8 42 / 8 8 8 8 54 / 8 8 8 8 68 / 100 8 8 8 82',
  ],
  ['strobe stack', DotMatrixStrobeStack, {}, 790, everywhere(52)],
  ['strobe stack', DotMatrixStrobeStack, {}, 1130, everywhere(100)],
  ['strobe stack', DotMatrixStrobeStack, {}, 1950, everywhere(8)],
  ['block drop', DotMatrixBlockDrop, {}, undefined, everywhere(8)],
  [
    'block drop',
    DotMatrixBlockDrop,
    {},
    200,
    '8 8 8 8 8 / 8 8 8 8 8 / 8 8 8 8 8 / 42 42 42 42 42 / 42 42 42 42 42',
  ],
  ['comet trail', DotMatrixCometTrail3, {}, undefined, '81 5 5 / 49 17 5 / 25 5 5'],
  [
    'arc beacon',
    DotMatrixArcBeacon,
    {},
    undefined,
    '- 6 6 6 - / 6 30 6 30 6 / 30 6 62 96 96 / 6 30 6 30 6 / - 6 6 6 -',
  ],
  [
    'radar arc',
    DotMatrixRadarArc,
    {},
    undefined,
    '- 22 22 22 - / 22 8 8 36 36 / 22 8 62 96 96 / 22 8 8 36 36 / - 22 22 22 -',
  ],
  ['smiley', DotMatrixSmileySpin, {}, 180, '7 7 88 / 88 7 7 / 7 7 88'],
])('%s %# stands as designed', async (_, loader, props, atMs, expected) => {
  // Glowing dots have an opacity, which the test can read.
  const figure = mount(loader, { props: { speed: 1, bloom: true, animated: atMs !== undefined, ...props } })
  if (atMs) vi.advanceTimersByTime(atMs)
  await nextTick()
  expect(picture(figure)).toBe(expected)
})

test('the figure’s own levels bend what a rule asks for', () => {
  expect([1.4, -0.2, 0.3, Number.NaN].map(opacityCurve({}))).toEqual([1, 0, 0.3, Number.NaN])
  expect([0.94, 1].map(opacityCurve({ peak: 0.5 }))).toEqual([0.5, 1])
  expect([0.08, 0.34].map(opacityCurve({ base: 0.06, mid: 2 }))).toEqual([0.06, 1])
  expect([0.8, 0.59].map(glowLevel)).toEqual([expect.closeTo(0.5), 0])
})

test.each<[DotMatrixActionKind, number, string, string]>([
  ['save', 1, '11.5px', '2px'],
  ['sync', 1.5, '24px', '1px'],
  ['organize', 2, '23px', '4px'],
])('the loader of %s keeps its proportions at scale %d', (kind, scale, side, gap) => {
  const { style } = mount(DotMatrixAction, { props: { kind, scale } }).element as HTMLElement
  expect([style.width, style.getPropertyValue('--dmx-gap')]).toEqual([side, gap])
})

test('a figure that waits for the pointer moves only under it', async () => {
  const figure = mount(DotMatrixEchoRing, { props: { hoverAnimated: true, bloom: true } })
  await nextTick()
  const still = picture(figure)
  await figure.trigger('mouseenter')
  expect(picture(figure)).toContain('~')
  await figure.trigger('mouseleave')
  expect(picture(figure)).toBe(still)
  vi.advanceTimersByTime(300)
  await nextTick()
  expect(picture(figure)).toBe(still)
})
