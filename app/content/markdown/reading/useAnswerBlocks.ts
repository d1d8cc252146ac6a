import { onScopeDispose, shallowRef, watch } from 'vue'
import { createAnswerReader } from './answerReader'
import type { AnswerBlock } from './parseBlocks'
import { upToWeight } from './weight'

interface Options {
  text: () => string
  isComplete: () => boolean
  /** Changes are gathered for so long before the text is read again. */
  gatherMs: () => number
}

/** Ordinary answers weigh less and are drawn at once; a huge one is spread over several frames. */
const WEIGHT_PER_FRAME = 4000
/** The browser lays out a whole table again for each new row, so a long one grows in larger steps. */
const WEIGHT_PER_GATHERED_MS = 40

export function useAnswerBlocks({ text, isComplete, gatherMs }: Options) {
  const reader = createAnswerReader()
  const blocks = shallowRef<AnswerBlock[]>([])
  let all: AnswerBlock[] = []
  let drawnWeight = 0
  let lastText = ''
  let timer: ReturnType<typeof setTimeout> | undefined
  let frame = 0

  function readNow() {
    stop()
    if (!text().startsWith(lastText)) drawnWeight = 0
    lastText = text()
    all = reader.read(lastText, isComplete())
    drawMore()
  }

  function drawMore() {
    const drawn = upToWeight(all, drawnWeight + WEIGHT_PER_FRAME)
    blocks.value = drawn.blocks
    drawnWeight = drawn.weight
    if (!drawn.isWhole) frame = requestAnimationFrame(drawMore)
  }

  function stop() {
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
