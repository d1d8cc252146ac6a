import { useEventListener } from '@vueuse/core'
import { onScopeDispose } from 'vue'
import { isEditableTarget } from '@/foundation/shortcuts/shortcutChord'
import { usesMouse } from './usesMouse'

const FOCUSABLE =
  'a[href], button, input, textarea, select, [contenteditable="true"], [tabindex]:not([tabindex="-1"])'
/** A part that scrolls, such as a settings page. It takes the focus itself. */
const PART = 'section[tabindex]'
const SURROUNDINGS = `ul, ol, table, form, nav, aside, main, ${PART}, [role="list"], [role="dialog"], [role="menu"]`
const LEAVING_KEYS = ['Enter', 'Escape', 'Tab']
const TRAIL_LENGTH = 20
/** Closing panels restore the focus themselves, some of them a task later. */
const GRACE_MS = 150
/** Buttons are often disabled only while their request runs. */
const WAIT_MS = 200
const MAX_WAITS = 50
const KEEP_SCROLL = { preventScroll: true }

/**
 * When the focused control is removed, such as a deleted row, the focus moves to a neighbouring control or
 * the previously focused one. It also returns to a control that was disabled or inert temporarily.
 */
export function useFocusRescue() {
  let trail: HTMLElement[] = []
  /** The next key is meant for the text, and must not press a neighbouring button. */
  let isTyping = false
  let place: Place | undefined
  // Only Chromium sends `focusout` for removed elements. Observes only the child lists of the ancestors.
  const removals = new MutationObserver(() => {
    if (place && !place.element.isConnected) lose(place)
  })

  const options = { capture: true, passive: true }
  const onKeyDown = ({ key, target }: KeyboardEvent) => {
    isTyping = isEditableTarget(target) && !LEAVING_KEYS.includes(key)
  }
  const onPress = () => {
    isTyping = false
  }
  useEventListener(document, 'keydown', onKeyDown, options)
  useEventListener(document, 'mousedown', onPress, options)
  useEventListener(document, 'focusin', ({ target }) => {
    const element = target as HTMLElement
    // A toast outlives its page, and a row takes the focus only once: neither is a place to go on from.
    if (!element.closest('[data-sonner-toaster]') && !element.matches('li'))
      trail = [element, ...trail.filter((other) => other !== element && other.isConnected)].slice(
        0,
        TRAIL_LENGTH,
      )
    place = placeOf(element)
    removals.disconnect()
    for (let parent = element.parentElement; parent; parent = parent.parentElement)
      removals.observe(parent, { childList: true })
  })
  useEventListener(document, 'focusout', ({ target, relatedTarget }) => {
    if (!relatedTarget) lose(placeOf(target as HTMLElement))
  })
  onScopeDispose(() => removals.disconnect())

  function lose({ element: lost, surroundings, neighbours, dialog }: Place) {
    removals.disconnect()
    if (document.activeElement !== document.body) return
    const wasOff = isOff(lost)
    const wasTyping = isTyping

    function rescue(waits: number) {
      if (usesMouse()) return
      const focused = document.activeElement
      // The browser or an open dialog may have moved the focus to the dialog, which is too far away.
      if (focused !== document.body && (focused !== dialog || dialog === surroundings)) return
      if (!isShown(lost)) {
        if (wasTyping) return
        const neighbour = neighbours.find(canFocus)
        if (neighbour) focusNeighbour(neighbour, surroundings)
        else (trail.find(canFocus) ?? newPage())?.focus(KEEP_SCROLL)
      } else if (canFocus(lost)) wasOff && lost.focus(KEEP_SCROLL)
      else if (waits) setTimeout(rescue, WAIT_MS, waits - 1)
    }
    setTimeout(rescue, GRACE_MS, MAX_WAITS)
  }
}

interface Place {
  element: HTMLElement
  surroundings: Element | null
  /** The following controls, then the preceding ones, nearest first. */
  neighbours: HTMLElement[]
  dialog: Element | null
}

function placeOf(element: HTMLElement): Place {
  const surroundings = element.closest<HTMLElement>(SURROUNDINGS)
  const controls = surroundings?.matches(PART)
    ? [surroundings]
    : [...(surroundings?.querySelectorAll<HTMLElement>(FOCUSABLE) ?? [])]
  const index = controls.indexOf(element)
  const neighbours = [...controls.slice(index + 1), ...controls.slice(0, Math.max(index, 0)).reverse()]
  return { element, surroundings, neighbours, dialog: element.closest('[role="dialog"]') }
}

/**
 * Instead of a button, focuses its row: pressing the key again must not answer, move or remove what comes
 * next, and the row says what its buttons are about.
 */
function focusNeighbour(control: HTMLElement, surroundings: Element | null) {
  const row = control.matches('button') ? control.closest('li') : null
  if (!row || !surroundings?.contains(row)) return control.focus(KEEP_SCROLL)
  row.tabIndex = -1
  row.addEventListener('blur', () => row.removeAttribute('tabindex'), { once: true })
  row.focus(KEEP_SCROLL)
}

/** A page that was opened from a dialog, which closes with the old page. */
const newPage = () => document.querySelector<HTMLElement>('main[tabindex]')

const isShown = (element: HTMLElement) =>
  element.isConnected &&
  element.checkVisibility({ visibilityProperty: true }) &&
  !element.closest('[aria-hidden="true"]')

const isOff = (element: HTMLElement) => element.matches(':disabled') || element.closest('[inert]') !== null

const canFocus = (element: HTMLElement) => isShown(element) && !isOff(element)
