import { type App, type Component, createRenderer, nodeOps, patchProp } from 'vue'

/** The elements that a page translation shows in place of texts. */
const translations = new WeakMap<Node, Element>()

const { createApp } = createRenderer<Node, Element>({
  ...nodeOps,
  patchProp,
  setText: (node, text) => nodeOps.setText(restored(node), text),
  insert: (node, parent, anchor) => nodeOps.insert(restored(node), parent, restored(anchor)),
  remove: (node) => nodeOps.remove(restored(node)),
  parentNode: (node) => nodeOps.parentNode(restored(node)),
})

/**
 * Page translations take texts out of the page. Vue would go on writing into them, and the old translation would
 * stay. So each text is put back before Vue uses it; the browser then translates the new one.
 */
export function createTranslatableApp(root: Component): App<Element> {
  new MutationObserver((changes) => {
    for (const { removedNodes, addedNodes, previousSibling } of changes) {
      const text = removedNodes[0]
      if (text?.nodeType !== Node.TEXT_NODE) continue
      const translation = addedNodes[0] ?? previousSibling
      if (translation?.nodeName === 'FONT') translations.set(text, translation as Element)
    }
  }).observe(document.body, { childList: true, subtree: true })
  return createApp(root)
}

function restored<T extends Node | null | undefined>(node: T): T {
  if (node && !node.parentNode) translations.get(node)?.replaceWith(node)
  return node
}
