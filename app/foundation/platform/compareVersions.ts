/** -1 when a is older than b, 1 when it is newer, 0 when they are equal: 1.10 is newer than 1.9. */
export function compareVersions(a: string, b: string): -1 | 0 | 1 {
  const left = a.trim().split('.')
  const right = b.trim().split('.')
  for (let index = 0; index < Math.max(left.length, right.length); index++) {
    const x = left[index] ?? '0'
    const y = right[index] ?? '0'
    const areNumbers = isNumeric(x) && isNumeric(y)
    if (areNumbers ? Number(x) === Number(y) : x === y) continue
    return (areNumbers ? Number(x) < Number(y) : x < y) ? -1 : 1
  }
  return 0
}

const isNumeric = (part: string) => part !== '' && Number.isFinite(Number(part))
