import { onMounted, onUnmounted, type Ref, watch } from 'vue'

interface ControllingFieldOptions {
  field: () => HTMLElement | null | undefined
  listId: string
  activeId: Readonly<Ref<string | undefined>>
}

/** Sets `aria-controls` and `aria-activedescendant` on a text field of another component. */
export function useControllingField({ field, listId, activeId }: ControllingFieldOptions) {
  function announce(id: string | undefined) {
    if (id) field()?.setAttribute('aria-activedescendant', id)
    else field()?.removeAttribute('aria-activedescendant')
  }

  onMounted(() => {
    field()?.setAttribute('aria-controls', listId)
    announce(activeId.value)
  })
  watch(activeId, announce)
  onUnmounted(() => {
    field()?.removeAttribute('aria-controls')
    announce(undefined)
  })
}
