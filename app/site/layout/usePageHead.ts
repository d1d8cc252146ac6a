import { useHead } from '@unhead/vue'
import type { MaybeRefOrGetter } from 'vue'

/** The document's title and description while a page is open. */
export function usePageHead(title: MaybeRefOrGetter<string>, description: MaybeRefOrGetter<string>) {
  useHead({ title, meta: [{ name: 'description', content: description }] })
}
