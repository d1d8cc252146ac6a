export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

const CELL_PX = 24

/** Finds overlaps without testing every pair: a box is filed under each cell that it touches. */
export function createBoxGrid() {
  const cells = new Map<number, { box: Box; owner?: string }[]>()

  return {
    add(box: Box, owner?: string) {
      for (const key of cellsOf(box)) {
        if (!cells.has(key)) cells.set(key, [])
        cells.get(key)!.push({ box, owner })
      }
    },
    /** Boxes of the same owner are not in the way. */
    isFree: (box: Box, owner: string) =>
      !cellsOf(box).some((key) =>
        cells.get(key)?.some((filed) => filed.owner !== owner && overlaps(box, filed.box)),
      ),
  }
}

export const overlaps = (one: Box, other: Box) =>
  one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom

function cellsOf({ left, top, right, bottom }: Box) {
  const keys: number[] = []
  for (let column = Math.floor(left / CELL_PX); column * CELL_PX <= right; column++) {
    for (let row = Math.floor(top / CELL_PX); row * CELL_PX <= bottom; row++)
      keys.push(column * 100_003 + row)
  }
  return keys
}
