import { type App, type Component, createRenderer, nodeOps, patchProp } from 'vue'

/** What a page translation shows in place of a text: an element in Chrome, another text in Safari. */
const translations = new WeakMap<Node, ChildNode | null>()

const { createApp } = createRenderer<Node, Element>({
  ...nodeOps,
  patchProp,
  setText: (node, text) => nodeOps.setText(restored(node), text),
  insert(node, parent, anchor) {
    nodeOps.insert(restored(node), parent, restored(anchor))
    // Vue marks places with empty texts. Firefox drops them when it translates, except beside comments.
    if (node instanceof Text && !node.data && !(parent.firstChild instanceof Comment))
      parent.prepend(nodeOps.createComment(''))
  },
  remove(node) {
    nodeOps.remove(restored(node))
    translations.set(node, null)
  },
  parentNode: (node) => nodeOps.parentNode(restored(node)),
})

/**
 * Page translations take texts out of the page. Vue would go on writing into them, and the old translation would
 * stay. So each text is put back before Vue uses it; the browser then translates the new one.
 */
export function createTranslatableApp(root: Component): App<Element> {
  new MutationObserver((changes) => {
    // The last first, since the text that followed may have been replaced, too.
    for (const { target, removedNodes, nextSibling } of changes.reverse()) {
      const text = removedNodes[0]
      if (!(text instanceof Text) || text.parentNode || translations.get(text) === null) continue
      const translation = nextSibling ? shown(nextSibling)?.previousSibling : target.lastChild
      if (translation) translations.set(text, translation)
    }
  }).observe(document.body, { childList: true, subtree: true })
  return createApp(root)
}

const shown = (node: Node) => (node.parentNode ? node : translations.get(node))

function restored<T extends Node | null | undefined>(node: T): T {
  if (node && !node.parentNode) translations.get(node)?.replaceWith(node)
  return node
}
