import { computed, type InjectionKey, inject, type Ref } from 'vue'

export interface FieldState {
  name: string
  valid: Readonly<Ref<boolean>>
  isDirty: Readonly<Ref<boolean>>
  isTouched: Readonly<Ref<boolean>>
  error: Readonly<Ref<string | undefined>>
}

export const formFieldKey: InjectionKey<FieldState> = Symbol('form-field')
export const formItemKey: InjectionKey<string> = Symbol('form-item')

/** Ids and ARIA attributes that connect a field's label, control, description and error. */
export function useFormField() {
  const field = inject(formFieldKey, null)
  if (!field) throw new Error('useFormField should be used within <FormField>')
  const id = inject(formItemKey, field.name)
  const formItemId = `${id}-form-item`
  const formDescriptionId = `${id}-form-item-description`
  const formMessageId = `${id}-form-item-message`
  const describedBy = computed(() =>
    field.error.value ? `${formDescriptionId} ${formMessageId}` : formDescriptionId,
  )
  return { ...field, id, formItemId, formDescriptionId, formMessageId, describedBy }
}
