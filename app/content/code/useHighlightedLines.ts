import { onScopeDispose, shallowRef, watch } from 'vue'
import { loadWithRetry } from '@/foundation/loading/loadWithRetry'
import { type CodeLine, colorLines, updateLines } from './codeLines'
import type { HighlightAnswer, HighlightRequest } from './highlightWorker'

interface Options {
  code: () => string
  language: () => string
  theme: () => string
}

let worker: Promise<Worker> | undefined
let lastBlock = 0
/** By block id, so that the worker needs only one listener. */
const receivers = new Map<number, (answer: HighlightAnswer) => void>()

/** The lines of a code block, highlighted in a worker. Plain until then. */
export function useHighlightedLines({ code, language, theme }: Options) {
  const lines = shallowRef<CodeLine[]>(updateLines([], code()))
  const block = ++lastBlock
  let settledLines = 0
  let isWaiting = false
  /** `again`: more lines; `anew`: start over. */
  let next: 'nothing' | 'again' | 'anew' = 'nothing'

  function request() {
    isWaiting = true
    next = 'nothing'
    const text = lines.value
      .slice(settledLines)
      .map((line) => line.text)
      .join('\n')
    const message = { block, language: language(), theme: theme(), line: settledLines, text }
    tell(message)
  }

  function receive(answer: HighlightAnswer) {
    if (next !== 'anew') {
      lines.value = colorLines(lines.value, answer.line, answer.lines)
      settledLines = answer.line + answer.lines.length - (answer.isLast ? 1 : 0)
    }
    if (!answer.isLast) return
    isWaiting = false
    if (next !== 'nothing') request()
  }

  function startAnew() {
    settledLines = 0
    if (isWaiting) next = 'anew'
    else request()
  }

  watch(code, (text) => {
    const before = lines.value
    lines.value = updateLines(before, text)
    if (lines.value.slice(0, settledLines).some((line, index) => line !== before[index])) startAnew()
    else if (!isWaiting) request()
    else if (next === 'nothing') next = 'again'
  })
  watch([language, theme], startAnew)

  receivers.set(block, receive)
  request()
  onScopeDispose(() => {
    receivers.delete(block)
    tell({ forget: block })
  })
  return lines
}

const tell = (message: HighlightRequest | { forget: number }) =>
  void highlighter().then((thread) => thread.postMessage(message))

function highlighter(): Promise<Worker> {
  worker ??= loadWithRetry(startWorker)
  return worker
}

function startWorker() {
  return new Promise<Worker>((resolve, reject) => {
    const thread = new Worker(new URL('./highlightWorker.ts', import.meta.url), { type: 'module' })
    // The worker posts a message once it has loaded.
    thread.addEventListener('message', () => resolve(thread), { once: true })
    thread.addEventListener('message', ({ data }: MessageEvent<HighlightAnswer>) =>
      receivers.get(data.block)?.(data),
    )
    thread.addEventListener('error', reject, { once: true })
  })
}
