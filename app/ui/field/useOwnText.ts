import { useVModel } from '@vueuse/core'

export interface TextProps {
  modelValue?: string | number | null
  defaultValue?: string | number
}

export type TextEmit = (event: 'update:modelValue', text: string) => void

/** A field's own copy of its text, so that a caller may bind it or only set how it starts. */
export function useOwnText(props: TextProps, emit: TextEmit) {
  const text = useVModel(props, 'modelValue', emit as (event: string, text: unknown) => void, {
    passive: true,
    defaultValue: props.defaultValue,
  })

  // `v-model` would hold the text back until an input method ends its word; on phones that is always.
  function take(event: Event) {
    text.value = (event.target as HTMLInputElement | HTMLTextAreaElement).value
  }

  return { text, take }
}
