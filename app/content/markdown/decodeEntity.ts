let reader: HTMLTextAreaElement | undefined

/** `&copy;` → `©`. Nothing in a text area becomes an element. */
export function decodeHTML(entity: string): string {
  reader ??= document.createElement('textarea')
  reader.innerHTML = entity
  // Unknown names may begin like a known one: `&notes;` would become `¬es;`.
  return reader.value.length > 2 ? entity : reader.value
}

export const decodeHTMLStrict = decodeHTML
