import { markRuns } from '@/ui/text/markRuns'

const isWebKit = navigator.vendor.startsWith('Apple')

/** What means something in other programs, unlike classes, colours and paths of the app. */
const KEPT_ATTRIBUTES = ['alt', 'dir', 'href', 'lang', 'src', 'start']
const INLINE = 'a, bdi, code, em, mark, s, span, strong'
/** Copied around a selected part of them. */
const WHOLES = `${INLINE}, table, thead, tbody, tr, ol, ul, [data-formula] *`

/**
 * Copies a passage without the page's looks, which can't be read elsewhere when they are those of dark mode, and with
 * the source of its formulas, whose letters the browser would take in the order in which they are drawn.
 */
export function copyPassage(event: ClipboardEvent) {
  const selection = getSelection()
  // What is selected in a field counts as collapsed.
  if (!selection || selection.isCollapsed || event.defaultPrevented) return
  const passage = document.createElement('div')
  // Firefox makes several ranges of a selection that passes over what can't be selected.
  for (let index = 0; index < selection.rangeCount; index++)
    passage.append(contentsOf(selection.getRangeAt(index)))

  for (const control of passage.querySelectorAll('button, svg, .select-none'))
    control.replaceWith(...control.querySelectorAll('.ui-thumbnail img'))
  // A triple click also selects the beginning of the next block.
  for (const element of [...passage.querySelectorAll('*')].reverse())
    if (element.matches(':empty:not(br, hr, img, input, td, th)')) element.remove()
  for (const code of passage.querySelectorAll('.chat-code-block, code[data-code]')) {
    // Only there does every program keep the indentation.
    const block = document.createElement('pre')
    block.dir = 'ltr'
    const lines = [...code.querySelectorAll('[data-line]')].map((line) => line.textContent)
    block.textContent = lines.join('\n')
    code.replaceWith(block)
  }
  const drawn = passage.querySelectorAll<HTMLInputElement>('[data-formula], [type=checkbox]')
  for (const element of drawn) element.replaceWith(element.dataset.formula ?? (element.checked ? '☑ ' : '☐ '))
  const isShown = drawn.length || (isWebKit && passage.querySelector('p'))
  event.clipboardData!.setData('text/plain', isShown ? shownText(passage) : selection.toString())

  // The page's styles add these marks. With them, a number on its own would be a text in a spreadsheet.
  for (const run of passage.querySelectorAll(':is(.ltr-run, .rtl-run, .rtl-arrow):not(code *)'))
    if (run.textContent !== run.parentElement!.textContent)
      run.replaceWith(markRuns([{ text: run.textContent, class: run.className }]))
  for (const element of passage.querySelectorAll('*'))
    for (const { name, value } of [...element.attributes])
      if (!KEPT_ATTRIBUTES.includes(name) || value.startsWith('/')) element.removeAttribute(name)
  // In Writer, any other value turns the whole paragraph.
  for (const run of passage.querySelectorAll<HTMLElement>(`:is(${INLINE})[dir]`)) run.dir = 'auto'
  // Questions have line breaks outside code too. In help articles those between blocks aren't shown.
  const markup = passage.innerHTML
    .replace(/(?<=<(?!\/?span)[^>]*>)\n/g, '')
    .replace(/\n(?![^<]*<\/pre>)/g, '<br>')
  // A block would break the line into which a word is pasted.
  event.clipboardData!.setData('text/html', `<span style="white-space: pre-wrap">${markup}</span>`)
  event.preventDefault()
}

function contentsOf(range: Range) {
  let contents: Node = range.cloneContents()
  const place = range.commonAncestorContainer
  let around = place instanceof Element ? place : place.parentElement
  for (; around?.matches(WHOLES); around = around.parentElement) {
    const clone = around.cloneNode() as Element
    clone.append(contents)
    contents = clone
  }
  return contents
}

/** Only what is in the page has line breaks, and only what has a width is taken by Safari. */
function shownText(passage: HTMLElement) {
  passage.className = 'fixed inset-x-0'
  // Safari leaves an empty line only below those with a margin.
  for (const paragraph of passage.querySelectorAll('p')) paragraph.style.marginBlockEnd = '1em'
  document.body.append(passage)
  const text = passage.innerText
  passage.remove()
  return text
}
