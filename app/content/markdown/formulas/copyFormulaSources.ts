/**
 * Copies the source of selected formulas. The browser would take the letters in the order in which they are
 * drawn, and those of the hidden MathML.
 */
export function copyFormulaSources() {
  const selection = getSelection()
  if (!selection?.rangeCount) return
  const { anchorNode, anchorOffset, focusNode, focusOffset } = selection
  // Firefox makes several ranges of a selection that passes over what can't be selected.
  const ranges = Array.from({ length: selection.rangeCount }, (_, index) => selection.getRangeAt(index))
  const passage = document.createElement('div')
  passage.append(...ranges.map(cloneWithWholeFormulas))
  const formulas = passage.querySelectorAll('.katex')
  if (!formulas.length) return
  for (const formula of formulas) {
    const sign = formula.closest('.answer-formula-display') ? '$$' : '$'
    formula.replaceWith(sign, formula.querySelector('annotation')!.textContent, sign)
  }

  // The browser copies what is selected after this event, but nothing that scrolls and has no width.
  passage.className = 'fixed inset-x-0 opacity-0'
  elementOf(ranges[0]!.commonAncestorContainer)!.append(passage)
  selection.selectAllChildren(passage)
  setTimeout(() => {
    passage.remove()
    selection.setBaseAndExtent(anchorNode!, anchorOffset, focusNode!, focusOffset)
  })
}

function cloneWithWholeFormulas(selected: Range) {
  const range = selected.cloneRange()
  const first = formulaAround(range.startContainer)
  const last = formulaAround(range.endContainer)
  if (first) range.setStartBefore(first)
  if (last) range.setEndAfter(last)
  return range.cloneContents()
}

const formulaAround = (node: Node) => elementOf(node)?.closest('.answer-formula')

const elementOf = (node: Node) => (node instanceof Element ? node : node.parentElement)
