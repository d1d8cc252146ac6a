/**
 * Shows an element in place of texts, now and later, as page translations do. They look again only at what is new or
 * changed. Firefox takes texts that stand side by side as one, also empty ones, unless there are comments.
 */
export function translatePage(root: Element) {
  const translate = (place: Node) => {
    const texts = document.createNodeIterator(place, NodeFilter.SHOW_TEXT)
    const originals: Text[] = []
    while (texts.nextNode()) originals.push(texts.referenceNode as Text)
    let translation: Element | undefined
    for (const original of originals) {
      const parent = original.parentElement
      if (!parent || parent.closest('font, script, [contenteditable], [translate="no"]')) continue
      const isByItself = [...parent.childNodes].some((node) => node instanceof Comment)
      if (original.data ? !original.data.trim() : isByItself) continue
      if (original.data && (isByItself || original.previousSibling !== translation)) {
        translation = document.createElement('font')
        original.before(translation)
      }
      translation?.append(original.data)
      original.remove()
    }
  }
  translate(root)
  new MutationObserver((changes) => {
    const places = changes.flatMap(({ target, addedNodes }) =>
      target instanceof Text ? target : [...addedNodes],
    )
    for (const place of places) translate(place)
  }).observe(root, { childList: true, characterData: true, subtree: true })
  document.documentElement.lang = 'de'
}
