import { onScopeDispose, shallowRef, watch } from 'vue'
import { createAnswerReader } from './answerReader'
import { type AnswerBlock, sourceBlock } from './parseBlocks'
import { upToWeight } from './weight'

interface Options {
  text: () => string
  isComplete: () => boolean
  /** Debounce time for parsing. */
  gatherMs: () => number
}

/** Most answers are below this and rendered at once. Larger ones are split over several frames. */
const WEIGHT_PER_FRAME = 4000
/** Limit for the whole answer. The rest is shown as plain text. */
const HEAVIEST_ANSWER = 120_000
/** Long tables are updated less often, since each new row causes a layout of the whole table. */
const WEIGHT_PER_GATHERED_MS = 60

export function useAnswerBlocks({ text, isComplete, gatherMs }: Options) {
  const reader = createAnswerReader()
  const blocks = shallowRef<AnswerBlock[]>([])
  let all: AnswerBlock[] = []
  let drawnWeight = 0
  let lastText = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  let frame = 0
  let nextStep: ReturnType<typeof setTimeout> | undefined

  function readNow() {
    stop()
    if (!text().startsWith(lastText)) drawnWeight = 0
    lastText = text()
    all = reader.read(lastText, isComplete())
    drawMore()
  }

  function drawMore() {
    const drawn = upToWeight(all, Math.min(drawnWeight + WEIGHT_PER_FRAME, HEAVIEST_ANSWER))
    const { restKey } = drawn
    drawnWeight = drawn.weight
    blocks.value = drawn.blocks
    if (restKey === undefined) return
    if (drawnWeight < HEAVIEST_ANSWER) frame = requestAnimationFrame(afterFrame)
    else blocks.value = [...drawn.blocks, sourceBlock(restKey, reader.textFrom(restKey))]
  }

  /** Building the elements and laying them out stay two tasks. */
  function afterFrame() {
    nextStep = setTimeout(drawMore)
  }

  function stop() {
    clearTimeout(nextStep)
    clearTimeout(timer)
    timer = undefined
    cancelAnimationFrame(frame)
  }

  function waitMs() {
    const { weight } = upToWeight(all.slice(-1), Number.POSITIVE_INFINITY)
    return Math.max(gatherMs(), Math.min(weight / WEIGHT_PER_GATHERED_MS, 500))
  }

  readNow()
  watch([text, isComplete], () => {
    if (isComplete()) readNow()
    else timer ??= setTimeout(readNow, waitMs())
  })
  onScopeDispose(stop)
  return blocks
}
