/** Computes a result once for each object, and keeps it for as long as the object lives. */
export function memoizeByObject<Key extends object, Result>(compute: (key: Key) => Result) {
  const results = new WeakMap<Key, Result>()
  return (key: Key): Result => {
    let result = results.get(key)
    if (result === undefined) {
      result = compute(key)
      results.set(key, result)
    }
    return result
  }
}
