import { computed, reactive, ref } from 'vue'
import { announce } from '../status/announce'

export type Rule<Values, Name extends keyof Values> = (
  value: Values[Name],
  values: Values,
) => string | undefined

export interface FormOptions<Values extends object> {
  /** The values at first and after `reset`. */
  initial: () => Values
  /** The reactive values, if they are kept elsewhere. */
  values?: Values
  /** Each rule returns an error message, or undefined if the value is valid. */
  rules?: { [Name in keyof Values]?: Rule<Values, Name> }
}

/** Form state with one error per field. Submits only valid forms. */
export function useForm<Values extends object>({
  initial,
  values = reactive(initial()) as Values,
  rules = {},
}: FormOptions<Values>) {
  type Name = keyof Values & string
  const touched = reactive(new Set<string>())
  /** Server-side errors, removed when their field changes. */
  const refusals = reactive(new Map<string, string>())
  const isSubmitting = ref(false)

  const faults = computed(() => {
    const messages: Partial<Record<Name, string>> = {}
    for (const name of Object.keys(rules) as Name[]) {
      const message = rules[name]?.(values[name], values)
      if (message) messages[name] = message
    }
    return messages
  })
  const isValid = computed(() => Object.keys(faults.value).length === 0)

  /** Hides errors of fields that weren't left yet. */
  function errorOf(name: Name): string | undefined {
    return refusals.get(name) ?? (touched.has(name) ? faults.value[name] : undefined)
  }

  function set<Key extends Name>(name: Key, value: Values[Key]) {
    refusals.delete(name)
    values[name] = value
  }

  function setError(name: Name, message: string) {
    refusals.set(name, message)
    announce(message)
  }

  function touch(name: Name) {
    if (touched.has(name)) return
    touched.add(name)
    // A field may be left because its form has just been sent and emptied.
    const message = values[name] && faults.value[name]
    if (message) announce(message)
  }

  function reset() {
    Object.assign(values, initial())
    touched.clear()
    refusals.clear()
  }

  /** `@submit.prevent="submit(save)"`. Ignored while a submission is running. */
  async function submit(send: (values: Values) => unknown) {
    for (const name of Object.keys(values)) touched.add(name)
    // The focus doesn't move, so errors are announced.
    if (!isValid.value) return announce(Object.values(faults.value).join('. '))
    if (isSubmitting.value) return
    refusals.clear()
    // A form that is emptied once it has been sent would show errors.
    touched.clear()
    isSubmitting.value = true
    try {
      await send({ ...values })
    } finally {
      isSubmitting.value = false
    }
  }

  return {
    values,
    isValid,
    isSubmitting,
    errorOf,
    faults,
    initial,
    set,
    setError,
    touch,
    touched,
    reset,
    submit,
  }
}

export type Form<Values extends object> = ReturnType<typeof useForm<Values>>
