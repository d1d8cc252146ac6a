let width: number | undefined

/**
 * Width of classic scroll bars; 0 for overlay scroll bars. Call it in `setup`: once a new page is in the document,
 * measuring would lay it out before it is complete.
 */
export function useScrollbarWidth(): number {
  width ??= measure()
  return width
}

function measure(): number {
  const probe = document.createElement('div')
  probe.ariaHidden = 'true'
  probe.style.cssText =
    'position:fixed;top:-9999px;width:100px;height:100px;overflow-y:scroll;scrollbar-gutter:stable;visibility:hidden;pointer-events:none'
  document.body.append(probe)
  const width = probe.offsetWidth - probe.clientWidth
  probe.remove()
  return width
}
