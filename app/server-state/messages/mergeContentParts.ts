interface Sequenced {
  seq: number
}

/**
 * One list out of two. Streamed parts carry `seq` and are joined by it; stored parts carry none, are complete
 * in themselves and are taken whole.
 */
export function mergeContentParts<Part extends object>(
  existing: readonly Part[] | null | undefined,
  incoming: readonly Part[] | null | undefined,
): Part[] | undefined {
  if (!existing && !incoming) return undefined
  if (!incoming?.length) return [...(existing ?? [])]
  if (!isSequenced(incoming)) return [...incoming]
  if (!existing?.length) return joinBySequence([], incoming)
  return isSequenced(existing) ? joinBySequence(existing, incoming) : [...existing]
}

function joinBySequence<Part extends Sequenced>(
  existing: readonly Part[],
  incoming: readonly Part[],
): Part[] {
  const left = inOrder(existing)
  const right = inOrder(incoming)
  const joined: Part[] = []
  let next = 0
  for (const part of left) {
    while (next < right.length && right[next]!.seq < part.seq) joined.push(right[next++]!)
    while (next < right.length && right[next]!.seq === part.seq) next++
    joined.push(part)
  }
  while (next < right.length) joined.push(right[next++]!)
  return joined
}

/** The list itself when it already ascends, which is nearly always. */
function inOrder<Part extends Sequenced>(parts: readonly Part[]): readonly Part[] {
  if (parts.every((part, index) => index === 0 || parts[index - 1]!.seq < part.seq)) return parts
  return [...new Map(parts.map((part) => [part.seq, part])).values()].sort((a, b) => a.seq - b.seq)
}

function isSequenced<Part extends object>(parts: readonly Part[]): parts is readonly (Part & Sequenced)[] {
  return parts.every((part) => 'seq' in part && typeof part.seq === 'number')
}
