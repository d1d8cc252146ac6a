/** Columns share the room. None is wider than its lines, or narrower than its words if all of these fit. */
export function fitColumns(columns: { line: number; word: number }[], room: number): number[] {
  const sum = (widths: number[]) => widths.reduce((total, width) => total + width, 0)
  const doWordsFit = sum(columns.map(({ word }) => word)) <= room
  const widthsFor = (share: number) =>
    columns.map(({ line, word }) => Math.min(line, Math.max(share, doWordsFit ? word : 0)))
  let share = 0
  for (let step = room; step > 0.1; step /= 2) if (sum(widthsFor(share + step)) <= room) share += step
  return widthsFor(share)
}
