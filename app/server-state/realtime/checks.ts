import { isCanonicalConversationId } from '../conversations/conversationIds'

/** Returns the typed value or throws. */
export type Check<Value> = (raw: unknown) => Value

type Checks<Fields> = { [Name in keyof Fields]: Check<Fields[Name]> }

class InvalidPayload extends Error {}

export function expect<Value>(accepts: (raw: unknown) => boolean): Check<Value> {
  return (raw) => {
    if (!accepts(raw)) throw new InvalidPayload()
    return raw as Value
  }
}

export function isNonEmptyText(raw: unknown): raw is string {
  return typeof raw === 'string' && raw.trim() !== ''
}

export const anything = <Value>(raw: unknown) => raw as Value
export const id = expect<string>(isNonEmptyText)
export const conversationId = expect<string>(isCanonicalConversationId)
export const anyText = expect<string>((raw) => typeof raw === 'string')
export const flag = expect<boolean>((raw) => typeof raw === 'boolean')
export const number = expect<number>(Number.isFinite)
export const time = expect<string>((raw) => isNonEmptyText(raw) && !Number.isNaN(Date.parse(raw)))
export const object = expect<Record<string, unknown>>((raw) => typeof raw === 'object' && raw !== null)

export function oneOf<Value extends string>(...values: Value[]): Check<Value> {
  return expect((raw) => values.includes(raw as Value))
}

export function listOf<Value>(element: Check<Value>): Check<Value[]> {
  return (raw) => expect<unknown[]>(Array.isArray)(raw).map(element)
}

/** Undefined becomes null. */
export function orNull<Value>(check: Check<Value>): Check<Value | null> {
  return (raw) => (raw === null || raw === undefined ? null : check(raw))
}

export function optional<Value>(check: Check<Value>): Check<Value | undefined> {
  return (raw) => (raw === undefined || raw === null ? undefined : check(raw))
}

/** Undefined unless it is a non-empty string. */
export const textIfAny: Check<string | undefined> = (raw) => (isNonEmptyText(raw) ? raw : undefined)

/** Drops unknown fields. */
export function record<Fields extends object>(fields: Checks<Fields>): Check<Fields> {
  const entries = Object.entries(fields) as [string, Check<unknown>][]
  return (raw) => {
    const source = object(raw)
    const checked: Record<string, unknown> = {}
    for (const [name, check] of entries) {
      const value = check(source[name])
      if (value !== undefined) checked[name] = value
    }
    return checked as Fields
  }
}

/** Checks the named fields and keeps the others unchecked. */
export function openRecord<Fields extends object>(fields: Partial<Checks<Fields>>): Check<Fields> {
  const check = record(fields as Checks<Fields>)
  return (raw) => {
    const checked = check(raw)
    return { ...(raw as Fields), ...checked }
  }
}

export function validator<Value>(check: Check<Value>): (raw: unknown) => Value | null {
  return (raw) => {
    try {
      return check(raw)
    } catch (error) {
      if (error instanceof InvalidPayload) return null
      throw error
    }
  }
}
