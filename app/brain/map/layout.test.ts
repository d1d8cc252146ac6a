/*
 * Runs the map's graph, scene, force, label and camera functions on small graphs and compares the
 * results. viewOf turns ids and pairs into a view; sceneOnGrid builds a scene from it and writes
 * the positions itself, so no simulation has to run. The label tests hand such a scene to
 * placeLabels with a measure of fixed width, and the camera tests record the duration of each move
 * the camera asks for.
 */
import { describe, expect, it } from 'vitest'
import { BRAIN_GRAPH_TUNINGS } from '@/playground/brain-graph/namedTunings'
import { createCamera } from './camera'
import { brainCollisionBox, brainWarmupTicks, collide } from './forces'
import { buildBrainGraphView } from './graphView'
import { snapBrainMapPeriod } from './ground/tiles'
import { overlaps } from './labels/boxGrid'
import { brainLabelBudget } from './labels/labelSizes'
import { placeLabels } from './labels/placeLabels'
import { toCanvasText } from './labels/typesetter'
import { brainLabelForms, wrapBrainLabel } from './labels/wrapLabel'
import { buildScene, type Emphasis, shapeOf } from './scene'
import { BRAIN_GRAPH_TUNING as tuning } from './tuning'

/**
 * With all four null, targetOpacity returns 1, so new nodes start fully opaque.
 */
const NO_EMPHASIS: Emphasis = {
  matchedIds: null,
  selectedId: null,
  hoveredId: null,
  hoveredNeighbourhood: null,
}
/**
 * Graph point (0, 0) lies in the middle of the view, and one graph unit is one pixel.
 */
const VIEWPORT = { width: 800, height: 600, origin: { x: 400, y: 300 }, scale: 1 }
/**
 * Spreading counts code points, so '😀😀' measures 12 px although its length is 4.
 */
const measure = (text: string) => [...text].length * 6

/**
 * Ids used in pairs must be one character long: 'ab' links a to b. The linkCount of 99 matches no
 * real number of links, so a degree copied from it would fail the first test.
 */
const viewOf = (ids: string[], pairs: string[] = []) =>
  buildBrainGraphView({
    nodes: ids.map((id) => ({ id, title: `A few words about ${id}`, linkCount: 99, createdAt: '' })),
    edges: pairs.map((pair) => ({ id: pair, source: pair[0]!, target: pair[1]!, type: 'RELATED' })),
  })

/**
 * Rows of eight: with a gap of 45, node 9 lies at (45, 45). buildScene leaves new nodes at NaN.
 * byPriority holds the same objects as nodes, so it gets these positions too.
 */
function sceneOnGrid(count: number, gap: number) {
  const scene = buildScene(
    viewOf(Array.from({ length: count }, (_, index) => `${index}`)),
    null,
    NO_EMPHASIS,
    tuning,
  )
  for (const [index, node] of scene.nodes.entries()) {
    Object.assign(node, { x: (index % 8) * gap, y: Math.floor(index / 8) * gap })
  }
  return scene
}

it('drops links to missing nodes and counts a link to itself once', () => {
  // 'ax' has no node x and goes. Node a keeps 'ab' and 'aa', which makes 2.
  const { nodes, links } = viewOf(['a', 'b'], ['ab', 'aa', 'ax'])
  expect(links.map(({ id }) => id)).toEqual(['ab', 'aa'])
  expect(nodes.map(({ degree }) => degree)).toEqual([2, 1])
})

it('keeps known nodes in place, and lets a new one pulse beside its neighbour', () => {
  const before = sceneOnGrid(2, 500)
  expect(shapeOf(buildScene(viewOf(['0', '1']), before, NO_EMPHASIS, tuning))).toBe(shapeOf(before))
  // Node 2 is linked to node 1 at x 500 and gets a random offset of up to 12 units per axis, hence
  // a bound instead of an exact value.
  const [, known, born] = buildScene(viewOf(['0', '1', '2'], ['21']), before, NO_EMPHASIS, tuning).nodes
  expect(known).toMatchObject({ x: 500, bornAt: null })
  expect(born!.bornAt).not.toBeNull()
  expect(Math.abs(born!.x - 500)).toBeLessThanOrEqual(12)
})

it('sizes the warm-up, the label budget, the collision box and the ground', () => {
  // The expected ticks equal 4e6 divided by the number of pairs, rounded down and held between 60
  // and 280: 200 nodes make 19,900 pairs, so 201. A lone node needs none.
  expect([1, 2, 170, 200, 300, 363, 401].map((count) => brainWarmupTicks(count))).toEqual([
    0, 280, 278, 201, 89, 60, 60,
  ])
  expect([0.3, 1, 1.6, 5].map((scale) => brainLabelBudget(scale, 49))).toEqual([18, 30, 48, 150])
  // The box runs from 9.875 - 16.375 = -6.5, the top of the disc, to 26.25: radius 6.5, labelGap 6
  // and one line of 11 × 1.25.
  expect(brainCollisionBox({ radius: 6.5, weight: 0, named: true })).toEqual({
    halfW: 42,
    halfH: 16.375,
    offsetY: 9.875,
  })
  // On screen, 26 × 2 = 52 is halved and 26 × 0.5 = 13 doubled, while 26 × 1.25 = 32.5 stays.
  expect([0.5, 1, 1.25, 2].map((scale) => snapBrainMapPeriod(26, scale, 1))).toEqual([26, 26, 32.5, 26])
})

describe('labels', () => {
  it.each([
    ['  ', 60, 3, ['']],
    ['one two three', 48, 3, ['one two', 'three']],
    ['one two three four', 48, 1, ['one two…']],
    ['x'.repeat(120), 24, 3, ['xxxx', 'xxxx', 'xxx…']],
    ['😀😀😀😀😀', 12, 2, ['😀😀', '😀…']],
    ['narrow', 3, 1, ['…']],
    [toCanvasText('تلفن 0912 345 6789'), 96, 2, ['تلفن', '\u200e0912\u00a0345\u00a06789\u200e']],
  ])('wraps %j at %i px into %i lines', (text, width, mostLines, lines) => {
    // At 6 px a character, 48 px hold eight: 'one two' fits, 'one two three' does not. A cut last
    // line gives up room for its ellipsis.
    expect(wrapBrainLabel(measure, text, width, mostLines).lines).toEqual(lines)
  })

  const place = (emphasis: Partial<Emphasis>, { scale = 1, layout = tuning } = {}) =>
    placeLabels({
      nodes: sceneOnGrid(60, 45).byPriority,
      emphasis: { ...NO_EMPHASIS, ...emphasis },
      viewport: { ...VIEWPORT, scale },
      tuning: layout,
      typeset({ title }) {
        const forms = brainLabelForms(measure, title)
        return { font: '', direction: 'ltr', lineHeight: 14, forms, focusForm: forms[0]! }
      },
    })

  it.each(BRAIN_GRAPH_TUNINGS)('never lets two overlap ($id)', ({ tuning: layout }) => {
    const boxes = place({ selectedId: '20' }, { layout }).map(({ box }) => box)
    // Without this, an empty result would pass the overlap check below.
    expect(boxes.length).toBeGreaterThan(10)
    expect(boxes.filter((box) => boxes.some((other) => other !== box && overlaps(box, other)))).toEqual([])
  })

  it('names only the focus when zoomed far out, and the matches of a search', () => {
    // A scale of 0.2 is below labelMinScale, 0.25.
    const named = (emphasis: Partial<Emphasis>) => place(emphasis, { scale: 0.2 }).map(({ node }) => node.id)
    expect(named({ selectedId: '3' })).toEqual(['3'])
    expect(named({ matchedIds: new Set(['59']) })).toEqual(['59'])
  })
})

it('pushes only overlapping boxes apart, whatever their order', () => {
  // The discs at 0 and 30 do not touch, so the push comes from the room kept around them. The x
  // values are unsorted on purpose of the test's claim about order.
  const bodies = [30, 500, 0].map((x) => ({ x, y: 0, vx: 0, vy: 0, radius: 10, weight: 0, named: false }))
  collide(bodies, tuning)
  expect(bodies.map(({ vx }) => Math.sign(vx))).toEqual([1, 0, -1])
})

describe('the camera', () => {
  type Camera = ReturnType<typeof createCamera>
  const tick = (camera: Camera, count: number) => Array.from({ length: count }, camera.onTick)

  // The array literals only run the calls in order; their values are ignored. The last column
  // lists the durations of the expected moves.
  it.each<[string, (camera: Camera) => unknown, number[]]>([
    ['fits once after the warm-up', (camera) => [camera.onWarmedUp(), camera.onSettled()], [0]],
    [
      'refits on growth over 8 px',
      (camera) => [camera.onWarmedUp(), camera.onResize(8), camera.onResize(9)],
      [0, 320],
    ],
    [
      'leaves a moved view alone',
      (camera) => [camera.onWarmedUp(), camera.onUserMove(), camera.onResize(99)],
      [0],
    ],
    [
      'follows again after a fit',
      (camera) => [camera.zoomIn(), camera.fit(), camera.onResize(99)],
      [220, 420, 320],
    ],
    [
      'shows the entry at once, but waits with the flight',
      (camera) => [camera.focus('1'), camera.onWarmedUp(), tick(camera, 59)],
      [0],
    ],
    ['flies after 60 ticks', (camera) => [camera.focus('1'), tick(camera, 61), camera.onResize(99)], [600]],
    ['fits when the wanted entry is missing', (camera) => [camera.focus('gone'), camera.onSettled()], [500]],
    ['reveals only near the edge', (camera) => [camera.reveal('0'), camera.reveal('2')], [420]],
  ])('%s', (_, play, durations) => {
    // The nodes appear at x 400, 550 and 700 of 800, so only node '2' is close to an edge.
    const { nodes } = sceneOnGrid(3, 150)
    const moves: number[] = []
    const move: Parameters<typeof createCamera>[0]['move'] = ({ scale = 1 }, duration) => {
      expect(scale).toBeLessThanOrEqual(1.6)
      moves.push(duration)
    }
    play(createCamera({ nodes: () => nodes, viewport: () => VIEWPORT, tuning: () => tuning, move }))
    expect(moves).toEqual(durations)
  })
})
