import { useVModel } from '@vueuse/core'

export interface TextProps {
  modelValue?: string | number | null
  defaultValue?: string | number
}

export type TextEmit = (event: 'update:modelValue', text: string) => void

/** Keeps a local copy of the text, so that fields work controlled and uncontrolled. */
export function useOwnText(props: TextProps, emit: TextEmit) {
  const text = useVModel(props, 'modelValue', emit as (event: string, text: unknown) => void, {
    passive: true,
    defaultValue: props.defaultValue,
  })

  // `v-model` doesn't update during IME composition, which on phones is nearly always active.
  function take(event: Event) {
    text.value = (event.target as HTMLInputElement | HTMLTextAreaElement).value
  }

  return { text, take }
}
