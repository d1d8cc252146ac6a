import type { ContentPart } from '../../api/content'

type Parts = AsyncGenerator<ContentPart>

/** Splits texts into small deltas, and assigns block ids. */
export function createSpeech() {
  let blocks = 0
  let hasSpoken = false

  async function* stream(kind: 'text' | 'reasoning', text: string): Parts {
    const id = `${kind}-${++blocks}`
    yield { type: `${kind}-start`, id }
    for (const piece of piecesOf(text)) yield { type: `${kind}-delta`, id, text: piece }
    yield { type: `${kind}-end`, id }
  }

  return {
    think: (text: string) => stream('reasoning', text),
    async *say(text: string): Parts {
      yield* stream('text', hasSpoken ? `\n\n${text}` : text)
      hasSpoken = true
    },
    /** Streams the arguments, then the result of `run`. A thrown string is the tool's error. */
    async *useTool(toolName: string, input: unknown, run: () => unknown): Parts {
      const id = `call-${++blocks}`
      yield { type: 'tool-input-start', id, toolName }
      for (const delta of piecesOf(JSON.stringify(input))) {
        yield { type: 'tool-input-delta', id, toolName, delta }
      }
      yield { type: 'tool-input-end', id, toolName }
      yield { type: 'tool-call', toolCallId: id, toolName, input }
      try {
        const value = await run()
        yield { type: 'tool-result', toolCallId: id, toolName, input, output: { type: 'json', value } }
      } catch (error) {
        if (typeof error !== 'string') throw error
        yield { type: 'tool-error', toolCallId: id, toolName, input, errorText: error }
      }
    },
  }
}

/** Two words or so at a time, and never half a character. */
export const piecesOf = (text: string) => text.match(/\s*\S+\s*(?:\S{1,6}\s+)?/g) ?? [text]
