import type { Directive } from 'vue'

const labels = new WeakMap<Element, string | undefined>()
let observer: ResizeObserver | undefined

/** Makes a scrollable element focusable and `data-scrolls` while it overflows, with the given label unless it has a name. */
export const vScrollFocus: Directive<HTMLElement, string | undefined> = {
  mounted: observe,
  updated: observe,
  beforeUnmount(element) {
    for (const target of withContent(element)) observer?.unobserve(target)
  },
}

function observe(element: HTMLElement, { value }: { value: string | undefined }) {
  labels.set(element, value)
  observer ??= new ResizeObserver(update)
  for (const target of withContent(element)) observer.observe(target)
}

const withContent = (element: Element) =>
  element.firstElementChild ? [element, element.firstElementChild] : [element]

function update(entries: ResizeObserverEntry[]) {
  const scrollers = new Set<Element>()
  for (const { target } of entries) {
    const scroller = labels.has(target) ? target : target.parentElement
    if (scroller && target.isConnected) scrollers.add(scroller)
    else observer?.unobserve(target)
  }
  // All reads come before the first write.
  const states = [...scrollers].map((element) => ({ element, scrolls: scrolls(element) }))
  for (const { element, scrolls } of states) {
    if (scrolls === element.hasAttribute('tabindex')) continue
    element.toggleAttribute('data-scrolls', scrolls)
    const label = labels.get(element)
    const attributes = { tabindex: '0', ...(label && { role: 'group', 'aria-label': label }) }
    for (const [name, value] of Object.entries(attributes)) {
      if (scrolls) element.setAttribute(name, value)
      else element.removeAttribute(name)
    }
  }
}

function scrolls(element: Element): boolean {
  // In Firefox, text in a line has a width to scroll, but none to be seen in.
  if (element.clientWidth && element.scrollWidth > element.clientWidth + 1) return true
  return element.scrollHeight > element.clientHeight + 1 && getComputedStyle(element).overflowY === 'auto'
}
