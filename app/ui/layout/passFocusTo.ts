/**
 * Focuses what takes over from a control that is gone, or from a place that closes. During a slow request the person
 * may have gone on to another control, which keeps the focus.
 */
export function passFocusTo(element?: HTMLElement | null, place: Element | null | undefined = element) {
  const focused = document.activeElement
  // A control that is gone leaves the focus to the dialog or page around it.
  if (place && (focused?.contains(place) || place.contains(focused))) element?.focus()
}
