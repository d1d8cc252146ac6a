/**
 * Tells whether a rectangle is free of those stored earlier without comparing it with all of them.
 * A query looks only into the grid cells that its own box reaches, so a box counts only once it
 * has been added. Boxes stored without an owner block everyone.
 */
export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

const CELL_PX = 24

/** A spatial index: each box is stored in all grid cells that it touches. */
export function createBoxGrid() {
  const cells = new Map<number, { box: Box; owner?: string }[]>()

  return {
    add(box: Box, owner?: string) {
      for (const key of cellsOf(box)) {
        if (!cells.has(key)) cells.set(key, [])
        cells.get(key)!.push({ box, owner })
      }
    },
    /** Ignores boxes of the same owner. */
    isFree: (box: Box, owner: string) =>
      !cellsOf(box).some((key) =>
        cells.get(key)?.some((filed) => filed.owner !== owner && overlaps(box, filed.box)),
      ),
  }
}

/**
 * Boxes that only share an edge don't overlap.
 */
export const overlaps = (one: Box, other: Box) =>
  one.left < other.right && other.left < one.right && one.top < other.bottom && other.top < one.bottom

/**
 * Both ends are inclusive: 10 to 48 covers columns 0, 1 and 2. A spare cell or a shared key costs
 * only an extra comparison, as `overlaps` decides.
 */
function cellsOf({ left, top, right, bottom }: Box) {
  const keys: number[] = []
  for (let column = Math.floor(left / CELL_PX); column * CELL_PX <= right; column++) {
    for (let row = Math.floor(top / CELL_PX); row * CELL_PX <= bottom; row++)
      keys.push(column * 100_003 + row)
  }
  return keys
}
