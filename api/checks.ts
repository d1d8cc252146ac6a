const REFUSED = Symbol('refused')

/** Where the odd fields of a response are collected, as paths like `conversations.3.title`. */
interface Findings {
  paths: string[]
  at: (string | number)[]
}

/** With findings, odd values are replaced or left out where possible. Without, they refuse the whole. */
export type Check<Value> = (raw: unknown, odd?: Findings) => Value | typeof REFUSED

type Checks<Fields> = { [Name in keyof Fields]-?: Check<Fields[Name]> }

const MOST_NAMED = 10

/** The value if all of it is as described, or null. */
export function readStrictly<Value>(check: Check<Value>, raw: unknown): Value | null {
  const value = check(raw)
  return value === REFUSED ? null : value
}

/** What can be used of a value. The rest is named in the console. Throws if nothing can be used. */
export function readLeniently<Value>(check: Check<Value>, raw: unknown, source: string): Value {
  const odd: Findings = { paths: [], at: [] }
  const value = check(raw, odd)
  if (odd.paths.length) {
    const named = odd.paths.slice(0, MOST_NAMED).join(', ')
    const others = odd.paths.length - MOST_NAMED
    console.warn(`Unexpected in ${source}: ${named}${others > 0 ? ` and ${others} more` : ''}`)
  }
  if (value === REFUSED) throw new SyntaxError(`Nothing usable in ${source}`)
  return value
}

export function expect<Value>(accepts: (raw: unknown) => boolean): Check<Value> {
  return (raw, odd) => {
    if (accepts(raw)) return raw as Value
    odd?.paths.push(odd.at.join('.') || 'everything')
    return REFUSED
  }
}

/** Gives a default for what is missing or odd. */
export function or<Value>(check: Check<Value>, fallback: Value): Check<Value> {
  return (raw, odd) => {
    const value = check(raw, odd)
    return odd && value === REFUSED ? fallback : value
  }
}

export function isNonEmptyText(raw: unknown): raw is string {
  return typeof raw === 'string' && raw.trim() !== ''
}

export const anything = <Value>(raw: unknown) => raw as Value
export const object = expect<object>((raw) => typeof raw === 'object' && raw !== null)
export const id = expect<string>(isNonEmptyText)
const string = expect<string>((raw) => typeof raw === 'string')
export const text = or(string, '')
export const boolean = expect<boolean>((raw) => typeof raw === 'boolean')
export const flag = or(boolean, false)
const finite = expect<number>(Number.isFinite)
/** Databases send large numbers as text. */
export const number: Check<number> = (raw, odd) => finite(isNonEmptyText(raw) ? Number(raw) : raw, odd)
export const count = or(number, 0)
/** Empty if unknown: then none is shown. */
export const time = or(
  expect<string>((raw) => isNonEmptyText(raw) && !Number.isNaN(Date.parse(raw))),
  '',
)

export const oneOf = <Value extends string>(...values: Value[]) =>
  expect<Value>((raw) => values.includes(raw as Value))

/** Undefined becomes null. */
export const orNull = <Value>(check: Check<Value>): Check<Value | null> =>
  or((raw, odd) => (raw === null || raw === undefined ? null : check(raw, odd)), null)

export const optional = <Value>(check: Check<Value>): Check<Value | undefined> =>
  or((raw, odd) => (raw === null || raw === undefined ? undefined : check(raw, odd)), undefined)

export const textOrNull = orNull(string)
export const optionalText = optional(string)

const list = expect<unknown[]>(Array.isArray)

export function listOf<Value>(element: Check<Value>): Check<Value[]> {
  return (raw, odd) => {
    const elements = list(raw, odd)
    if (elements === REFUSED) return REFUSED
    const checked: Value[] = []
    for (const [index, each] of elements.entries()) {
      const value = within(index, element, each, odd)
      if (value !== REFUSED) checked.push(value)
      else if (!odd) return REFUSED
    }
    return checked
  }
}

export const listIfAny = <Value>(element: Check<Value>) => or(listOf(element), [])

/** Drops fields that aren't described, unless the record is `open`. */
export function record<Fields extends object>(fields: Checks<Fields>, { open = false } = {}): Check<Fields> {
  const entries = Object.entries(fields) as [string, Check<unknown>][]
  return (raw, odd) => {
    if (object(raw, odd) === REFUSED) return REFUSED
    const source = raw as Record<string, unknown>
    const checked: Record<string, unknown> = open ? { ...source } : {}
    for (const [name, check] of entries) {
      const value = within(name, check, source[name], odd)
      if (value === REFUSED) return REFUSED
      if (value !== undefined || name in checked) checked[name] = value
    }
    return checked as Fields
  }
}

/** Refuses a value whose parts don't fit together. */
export const where = <Value>(check: Check<Value>, fits: (value: Value) => boolean): Check<Value> => {
  return (raw, odd) => {
    const value = check(raw, odd)
    return value !== REFUSED && fits(value) ? value : REFUSED
  }
}

function within<Value>(name: string | number, check: Check<Value>, raw: unknown, odd?: Findings) {
  odd?.at.push(name)
  const value = check(raw, odd)
  odd?.at.pop()
  return value
}
