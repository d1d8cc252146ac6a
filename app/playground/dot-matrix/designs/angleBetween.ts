/** The unsigned distance of two angles, from 0 to π. */
export function angleBetween(a: number, b: number): number {
  return Math.acos(Math.cos(a - b))
}
