import { onScopeDispose, shallowRef, watch } from 'vue'
import { untilLoaded } from '@/foundation/loading/untilLoaded'
import { type CodeLine, colorLines, updateLines } from './codeLines'
import type { HighlightAnswer, HighlightRequest } from './highlightWorker'

interface Options {
  code: () => string
  language: () => string
  theme: () => string
}

let worker: Promise<Worker> | undefined
let lastBlock = 0

/** The lines of a code block, coloured by a worker as they come. Until then, and without one, they are plain. */
export function useHighlightedLines({ code, language, theme }: Options) {
  const lines = shallowRef<CodeLine[]>(updateLines([], code()))
  const block = ++lastBlock
  let settledLines = 0
  let isWaiting = false
  /** `again` when lines have come, `anew` when what was sent no longer counts. */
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

  function receive({ data }: MessageEvent<HighlightAnswer>) {
    if (data.block !== block) return
    if (next !== 'anew') {
      lines.value = colorLines(lines.value, data.line, data.lines)
      settledLines = data.line + data.lines.length - (data.isLast ? 1 : 0)
    }
    if (!data.isLast) return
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

  void highlighter().then((thread) => thread.addEventListener('message', receive))
  request()
  onScopeDispose(() => {
    void highlighter().then((thread) => thread.removeEventListener('message', receive))
    tell({ forget: block })
  })
  return lines
}

const tell = (message: HighlightRequest | { forget: number }) =>
  void highlighter().then((thread) => thread.postMessage(message))

function highlighter(): Promise<Worker> {
  worker ??= untilLoaded(startWorker)
  return worker
}

function startWorker() {
  return new Promise<Worker>((resolve, reject) => {
    const thread = new Worker(new URL('./highlightWorker.ts', import.meta.url), { type: 'module' })
    // It says a word when its code is there.
    thread.addEventListener('message', () => resolve(thread), { once: true })
    thread.addEventListener('error', reject, { once: true })
  })
}
