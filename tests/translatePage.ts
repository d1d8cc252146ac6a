/** Shows an element in place of each text, now and later, as the page translation of Chrome does. */
export function translatePage(root: Element) {
  const translate = () => {
    const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT)
    const originals: Text[] = []
    while (texts.nextNode()) {
      const original = texts.currentNode as Text
      const isKept = original.parentElement!.closest('font, script, [contenteditable], [translate="no"]')
      if (original.data.trim() && !isKept) originals.push(original)
    }
    for (const original of originals) {
      const translation = document.createElement('font')
      translation.textContent = original.data
      original.before(translation)
      original.remove()
    }
  }
  translate()
  const changes = { childList: true, characterData: true, attributes: true, subtree: true }
  new MutationObserver(translate).observe(root, changes)
}
