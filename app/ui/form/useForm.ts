import { computed, reactive, ref } from 'vue'
import { announce } from '../status/announce'

export type Rule<Values, Name extends keyof Values> = (
  value: Values[Name],
  values: Values,
) => string | undefined

export interface FormOptions<Values extends object> {
  /** What the fields hold at first, and after `reset`. */
  initial: () => Values
  /** Each gives the message to show, or nothing while the value is fine. */
  rules?: { [Name in keyof Values]?: Rule<Values, Name> }
}

/** Fields bound by name, one message each, and a submit handler that runs only for a valid form. */
export function useForm<Values extends object>({ initial, rules = {} }: FormOptions<Values>) {
  type Name = keyof Values & string
  const values = reactive(initial()) as Values
  const touched = reactive(new Set<string>())
  /** Messages from outside, such as the service's; they go with the next change of their field. */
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

  /** Nobody is told off for a field that they have not finished. */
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
    const message = faults.value[name]
    if (message) announce(message)
  }

  function reset() {
    Object.assign(values, initial())
    touched.clear()
    refusals.clear()
  }

  /** `@submit.prevent="submit(save)"`; a second press while the first runs does nothing. */
  async function submit(send: (values: Values) => unknown) {
    for (const name of Object.keys(values)) touched.add(name)
    // The focus stays where it is, often in the field with the first message.
    if (!isValid.value) return announce(Object.values(faults.value).join(' '))
    if (isSubmitting.value) return
    refusals.clear()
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
