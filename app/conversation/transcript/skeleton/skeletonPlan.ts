import { hashText } from '@/foundation/runtime/hashText'
import { seededRandom } from '@/foundation/runtime/seededRandom'

export type SkeletonBlock =
  | { kind: 'paragraph'; lines: number[] }
  | { kind: 'heading'; width: number }
  | { kind: 'list'; items: number[] }
  | { kind: 'code'; lines: { width: number; indent: number }[] }

export interface SkeletonUser {
  kind: 'user'
  width: number
  lines: number[]
  isOwn: boolean
  isFirstInGroup: boolean
  isLastInGroup: boolean
  attachments: number
}

export interface SkeletonAssistant {
  kind: 'assistant'
  nameWidth: number
  blocks: SkeletonBlock[]
}

export type SkeletonItem = { kind: 'day' } | SkeletonUser | SkeletonAssistant

export interface SkeletonPlanOptions {
  seed?: string | null
  /** Draws exactly this many exchanges instead of filling the height. */
  turns?: number
  multiUser?: boolean
  height?: number
}

type SkeletonRandom = ReturnType<typeof createSkeletonRandom>

type AnswerSize = 'tiny' | 'short' | 'medium' | 'long'

const DEFAULT_SEED = 'ombrix'
const DEFAULT_HEIGHT = 720
const LINE = 27
/** The row of actions below a question or an answer, and the space to the next row. */
const FOOTER = 56
const GAP = 12
const MOST_TURNS = 12

/** Fills the height from the bottom up, like a transcript. */
export function buildSkeletonPlan({
  seed,
  turns = 0,
  multiUser = false,
  height = DEFAULT_HEIGHT,
}: SkeletonPlanOptions): SkeletonItem[] {
  const random = createSkeletonRandom(seed || DEFAULT_SEED)
  let items: SkeletonItem[] = []

  if (turns > 0) {
    for (let i = 0; i < turns; i++) {
      const size =
        i === 0 ? (random.chance(0.65) ? 'long' : 'medium') : random.chance(0.35) ? 'short' : 'medium'
      items = [...buildSkeletonTurn(random, { isNewest: i === 0, multiUser, size }), ...items]
    }
    return items
  }

  let budget = height - 12
  let hasDay = false
  for (let i = 0; i < MOST_TURNS; i++) {
    const isNewest = i === 0
    const turn = firstThatFits(random, budget, { isNewest, multiUser })
    if (!turn) break
    items = [...turn, ...items]
    budget -= heightOf(turn)
    if (!hasDay && !isNewest && budget > 204 && random.chance(0.35)) {
      hasDay = true
      items = [{ kind: 'day' }, ...items]
      budget -= 44
    }
  }

  const fillerLines = Math.min(8, Math.floor((budget - 32 - FOOTER) / LINE))
  if (fillerLines < 1) return items
  const lines = Array.from({ length: fillerLines }, () => random.fraction(0.92, 1))
  const filler: SkeletonAssistant = {
    kind: 'assistant',
    nameWidth: random.fraction(0.18, 0.36),
    blocks: [{ kind: 'paragraph', lines }],
  }
  return [filler, ...items]
}

function firstThatFits(
  random: SkeletonRandom,
  budget: number,
  { isNewest, multiUser }: { isNewest: boolean; multiUser: boolean },
): SkeletonItem[] | null {
  const newestSizes: AnswerSize[] = ['medium', 'short', 'tiny']
  const sizes: AnswerSize[] = isNewest
    ? random.chance(0.65)
      ? ['long', ...newestSizes]
      : newestSizes
    : random.chance(0.35)
      ? ['short']
      : ['medium', 'short']
  let turn: SkeletonItem[] = []
  for (const size of sizes) {
    turn = buildSkeletonTurn(random, { isNewest, multiUser, size })
    if (heightOf(turn) <= budget) return turn
  }
  return isNewest ? turn : null
}

export function buildSkeletonTurn(
  random: SkeletonRandom,
  { isNewest, multiUser, size }: { isNewest: boolean; multiUser: boolean; size: AnswerSize },
): SkeletonItem[] {
  const isOwn = !multiUser || isNewest || random.chance(0.7)
  const isTiny = size === 'tiny'
  const hasTwo = !isTiny && random.chance(0.25)
  const attachments = !isTiny && random.chance(0.15) ? random.whole(1, 2) : 0
  const bubbles = [
    buildSkeletonUserBubble(random, {
      isOwn,
      isFirstInGroup: true,
      isLastInGroup: !hasTwo,
      attachments,
      isCompact: isTiny,
    }),
  ]
  if (hasTwo) {
    bubbles.push(
      buildSkeletonUserBubble(random, {
        isOwn,
        isFirstInGroup: false,
        isLastInGroup: true,
        attachments: 0,
        isCompact: false,
      }),
    )
  }
  return [
    ...bubbles,
    { kind: 'assistant', nameWidth: random.fraction(0.18, 0.36), blocks: buildBlocks(random, size) },
  ]
}

export function buildSkeletonUserBubble(
  random: SkeletonRandom,
  { isCompact, ...bubble }: Omit<SkeletonUser, 'kind' | 'width' | 'lines'> & { isCompact: boolean },
): SkeletonUser {
  const count = isCompact ? 1 : random.chance(0.7) ? random.whole(1, 2) : random.whole(3, 4)
  const lines = Array.from({ length: count }, (_, i) =>
    i === count - 1 ? random.fraction(0.4, 0.85) : random.fraction(0.92, 1),
  )
  const width =
    bubble.attachments > 0
      ? random.fraction(0.5, 0.72)
      : count === 1
        ? random.fraction(0.24, 0.46)
        : count === 2
          ? random.fraction(0.45, 0.66)
          : random.fraction(0.62, 0.75)
  return { kind: 'user', width, lines, ...bubble }
}

function buildBlocks(random: SkeletonRandom, size: AnswerSize): SkeletonBlock[] {
  if (size === 'tiny') return [paragraph(random, 1, 1)]
  if (size === 'short') return [paragraph(random, 1, 2)]

  const blocks = [paragraph(random, 2, 4)]
  if (size === 'medium') {
    if (random.chance(0.45)) blocks.push(list(random))
    else if (random.chance(0.35)) blocks.push(code(random))
    if (random.chance(0.4)) blocks.push(paragraph(random, 1, 3))
    return blocks
  }
  if (random.chance(0.55)) blocks.push({ kind: 'heading', width: random.fraction(0.22, 0.44) })
  blocks.push(random.chance(0.5) ? list(random) : code(random))
  blocks.push(paragraph(random, 2, 3))
  if (random.chance(0.35)) blocks.push(paragraph(random, 1, 2))
  return blocks
}

function paragraph(random: SkeletonRandom, fewest: number, most: number): SkeletonBlock {
  const count = random.whole(fewest, most)
  const lines = Array.from({ length: count }, (_, i) =>
    count > 1 && i === count - 1 ? random.fraction(0.28, 0.72) : random.fraction(0.92, 1),
  )
  return { kind: 'paragraph', lines }
}

function list(random: SkeletonRandom): SkeletonBlock {
  return {
    kind: 'list',
    items: Array.from({ length: random.whole(2, 4) }, () => random.fraction(0.42, 0.88)),
  }
}

function code(random: SkeletonRandom): SkeletonBlock {
  const count = random.whole(3, 7)
  let indent = 0
  const lines = Array.from({ length: count }, (_, i) => {
    if (i === count - 1) indent = Math.max(0, indent - 1)
    else if (i > 0) {
      if (random.chance(0.35)) indent = Math.min(2, indent + 1)
      else if (indent > 0 && random.chance(0.2)) indent--
    }
    return { width: random.fraction(0.3, 0.9 - 0.1 * indent), indent }
  })
  return { kind: 'code', lines }
}

export function skeletonItemHeight(item: SkeletonItem): number {
  if (item.kind === 'day') return 44
  if (item.kind === 'assistant') {
    const blocks = item.blocks.reduce((height, block) => height + blockHeight(block) + GAP, -GAP)
    return 32 + blocks + FOOTER
  }
  return (
    LINE * item.lines.length +
    16 +
    (!item.isOwn && item.isFirstInGroup ? 26 : 0) +
    (item.attachments ? Math.ceil(item.attachments / 2) * 128 + 4 : 0) +
    (item.isLastInGroup ? FOOTER : 4)
  )
}

function blockHeight(block: SkeletonBlock): number {
  switch (block.kind) {
    case 'paragraph':
      return LINE * block.lines.length
    case 'heading':
      return 28
    case 'list':
      return LINE * block.items.length
    case 'code':
      return 66 + 20 * block.lines.length
  }
}

function heightOf(items: SkeletonItem[]): number {
  return items.reduce((height, item) => height + skeletonItemHeight(item), 0)
}

/** Deterministic for the same seed. */
export function createSkeletonRandom(seed: string) {
  const next = seededRandom(hashText(seed))
  return {
    next,
    fraction: (from: number, to: number) => Math.round((from + next() * (to - from)) * 100) / 100,
    whole: (from: number, to: number) => Math.floor(from + next() * (to - from + 1)),
    chance: (probability: number) => next() < probability,
  }
}
