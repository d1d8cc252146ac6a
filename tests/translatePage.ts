/**
 * Shows an element in place of each text, now and later, as the page translation of Chrome does. That of Firefox drops
 * empty texts from elements without comments.
 */
export function translatePage(root: Element) {
  const translate = () => {
    const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
    const originals: Text[] = []
    while (texts.nextNode()) {
      const original = texts.currentNode as Text
      const parent = original.parentElement!
      const isKept = parent.closest('font, script, [contenteditable], [translate="no"]')
      const isDropped = !original.data && ![...parent.childNodes].some((node) => node instanceof Comment)
      if (!isKept && (original.data.trim() || isDropped)) originals.push(original)
    }
    for (const original of originals) {
      const translation = document.createElement('font')
      translation.textContent = original.data
      if (original.data) original.before(translation)
      original.remove()
    }
  }
  translate()
  const changes = { childList: true, characterData: true, attributes: true, subtree: true }
  new MutationObserver(translate).observe(root, changes)
}
