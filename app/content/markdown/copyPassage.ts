/** What means something in other programs, unlike classes and colours. */
const KEPT_ATTRIBUTES = ['alt', 'colspan', 'dir', 'href', 'lang', 'rowspan', 'src', 'start']
const HAS_PARTS = 'table, thead, tbody, tr, ol, ul, [data-code], .code-lines'

/**
 * Copies a passage without the page's looks, which can't be read elsewhere when they are those of dark mode, and with
 * the source of its formulas. The browser would take their letters in the order in which they are drawn, and those of
 * the hidden MathML.
 */
export function copyPassage(event: ClipboardEvent) {
  const selection = getSelection()
  const isInField = event.target instanceof Element && event.target.matches('input, textarea')
  if (!selection?.toString() || event.defaultPrevented || isInField) return
  // Firefox makes several ranges of a selection that passes over what can't be selected.
  const ranges = Array.from({ length: selection.rangeCount }, (_, index) => selection.getRangeAt(index))
  const passage = document.createElement('div')
  passage.append(...ranges.map(cloneWithWholeFormulas))
  const formulas = passage.querySelectorAll('.katex')
  for (const formula of formulas) {
    const sign = formula.closest('.answer-formula-display') ? '$$' : '$'
    formula.replaceWith(sign, formula.querySelector('annotation')!.textContent, sign)
  }
  const text = formulas.length ? shownText(passage, selection) : selection.toString()
  event.clipboardData!.setData('text/plain', text)
  event.clipboardData!.setData('text/html', plainMarkup(passage))
  event.preventDefault()
}

/** The text of a changed passage, as the browser would copy it from its place. */
function shownText(passage: Element, selection: Selection) {
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection
  // Nothing is copied that scrolls and has no width.
  passage.className = 'fixed inset-x-0 opacity-0'
  elementOf(selection.getRangeAt(0).commonAncestorContainer)!.append(passage)
  selection.selectAllChildren(passage)
  const text = selection.toString()
  passage.remove()
  selection.setBaseAndExtent(anchorNode!, anchorOffset, focusNode!, focusOffset)
  return text
}

function plainMarkup(passage: Element) {
  for (const control of passage.querySelectorAll('button, svg, .select-none')) control.remove()
  for (const box of passage.querySelectorAll('input')) box.replaceWith(box.checked ? '☑ ' : '☐ ')
  for (const run of passage.querySelectorAll<HTMLElement>('.ltr-run')) run.dir = 'ltr'
  for (const code of passage.querySelectorAll('[data-code]')) {
    // Only there does every program keep the indentation.
    const block = document.createElement('pre')
    block.dir = 'ltr'
    block.textContent = Array.from(code.querySelectorAll('[data-line]'), (line) => line.textContent).join(
      '\n',
    )
    const frame = code.closest('figure') ?? code
    frame.replaceWith(block)
  }
  for (const element of passage.querySelectorAll('*'))
    for (const { name } of [...element.attributes])
      if (!KEPT_ATTRIBUTES.includes(name)) element.removeAttribute(name)
  // Questions have line breaks outside code too.
  const markup = passage.innerHTML.replace(/\n(?![^<]*<\/pre>)/g, '<br>')
  return `<div style="white-space: pre-wrap">${markup}</div>`
}

function cloneWithWholeFormulas(selected: Range) {
  const range = selected.cloneRange()
  const first = formulaAround(range.startContainer)
  const last = formulaAround(range.endContainer)
  if (first) range.setStartBefore(first)
  if (last) range.setEndAfter(last)
  let content: Node = range.cloneContents()
  // Rows need their table, items their list, and lines their code.
  const place = elementOf(range.commonAncestorContainer)
  for (let around = place; around?.matches(HAS_PARTS); around = around.parentElement) {
    const clone = around.cloneNode() as Element
    clone.append(content)
    content = clone
  }
  return content
}

const formulaAround = (node: Node) => elementOf(node)?.closest('.answer-formula')

const elementOf = (node: Node) => (node instanceof Element ? node : node.parentElement)
