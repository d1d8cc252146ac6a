import { computed, type Directive, shallowReactive } from 'vue'

export const COACH_MARK_ANCHOR_IDS = [
  'composer',
  'composer-attachments',
  'composer-web-search',
  'composer-asking',
  'composer-reasoning',
  'composer-brain',
  'composer-tools',
  'model-selector',
  'chat-index-rail',
  'sidebar-workspace',
  'sidebar-invite',
  'sidebar-search',
  'sidebar-folders',
  'sidebar-brains',
  'sidebar-laboratory',
  'sidebar-profile',
  'laboratory-council-plate',
] as const

export type CoachMarkAnchorId = (typeof COACH_MARK_ANCHOR_IDS)[number]

const anchors = shallowReactive(new Map<CoachMarkAnchorId, HTMLElement>())

export const isCoachMarkAnchorId = (value: unknown): value is CoachMarkAnchorId =>
  COACH_MARK_ANCHOR_IDS.includes(value as CoachMarkAnchorId)

export const registerCoachMarkAnchor = (id: CoachMarkAnchorId, element: HTMLElement) =>
  void anchors.set(id, element)

export function unregisterCoachMarkAnchor(id: CoachMarkAnchorId, element: HTMLElement) {
  if (anchors.get(id) === element) anchors.delete(id)
}

export const getCoachMarkAnchor = (id: CoachMarkAnchorId) => anchors.get(id)

/** @public */
export const useCoachMarkAnchor = (id: CoachMarkAnchorId) => computed(() => anchors.get(id))

/** `v-anchor="'composer'"` marks the target element of a lesson. Unknown values are ignored. */
export const anchorDirective: Directive<HTMLElement, string | undefined> = {
  mounted(element, { value }) {
    if (isCoachMarkAnchorId(value)) registerCoachMarkAnchor(value, element)
  },
  updated(element, { value, oldValue }) {
    if (value === oldValue) return
    if (isCoachMarkAnchorId(oldValue)) unregisterCoachMarkAnchor(oldValue, element)
    if (isCoachMarkAnchorId(value)) registerCoachMarkAnchor(value, element)
  },
  unmounted(element, { value }) {
    if (isCoachMarkAnchorId(value)) unregisterCoachMarkAnchor(value, element)
  },
}
