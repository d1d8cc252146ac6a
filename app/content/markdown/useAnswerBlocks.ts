import { onScopeDispose, shallowRef, watch } from 'vue'
import { createAnswerReader } from './answerReader'

interface Options {
  text: () => string
  isComplete: () => boolean
  /** Changes are gathered for so long before the text is read again. */
  gatherMs: () => number
}

export function useAnswerBlocks({ text, isComplete, gatherMs }: Options) {
  const reader = createAnswerReader()
  const blocks = shallowRef(reader.read(text(), isComplete()))
  let timer: ReturnType<typeof setTimeout> | undefined

  function readNow() {
    clearTimeout(timer)
    timer = undefined
    blocks.value = reader.read(text(), isComplete())
  }

  watch([text, isComplete], () => {
    if (isComplete()) readNow()
    else timer ??= setTimeout(readNow, gatherMs())
  })
  onScopeDispose(() => clearTimeout(timer))
  return blocks
}
