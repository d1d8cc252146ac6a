/** Each cell's position in a clockwise spiral from the first corner inwards. The outer ring is 0 to 15. */
// biome-ignore format: a picture of the grid
export const SPIRAL = [
  0, 1, 2, 3, 4,
  15, 16, 17, 18, 5,
  14, 23, 24, 19, 6,
  13, 22, 21, 20, 7,
  12, 11, 10, 9, 8,
]

// biome-ignore format: a picture of the grid
export const SPIRAL_3 = [
  0, 1, 2,
  7, 8, 3,
  6, 5, 4,
]

/** The eight outer cells of a 3 × 3 grid, clockwise. */
export const FRAME_3 = [0, 1, 2, 5, 8, 7, 6, 3]

/** The twelve outer cells of a 5 × 5 grid without its corners, clockwise. */
export const CIRCLE = [1, 2, 3, 9, 14, 19, 23, 22, 21, 15, 10, 5]
