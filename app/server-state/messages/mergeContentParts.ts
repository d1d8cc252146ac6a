interface Sequenced {
  seq: number
}

/**
 * Merges two part lists. Streamed parts are merged by `seq`. Stored parts have none and replace the list
 * as a whole.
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

/** Returns the same array if it is sorted already, which is the usual case. */
function inOrder<Part extends Sequenced>(parts: readonly Part[]): readonly Part[] {
  if (parts.every((part, index) => index === 0 || parts[index - 1]!.seq < part.seq)) return parts
  return [...new Map(parts.map((part) => [part.seq, part])).values()].sort((a, b) => a.seq - b.seq)
}

function isSequenced<Part extends object>(parts: readonly Part[]): parts is readonly (Part & Sequenced)[] {
  return parts.every((part) => 'seq' in part && typeof part.seq === 'number')
}
