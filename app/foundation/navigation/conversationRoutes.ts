import type { RouteLocationNormalizedLoaded } from 'vue-router'

type NamedRoute = Pick<RouteLocationNormalizedLoaded, 'name'>

/** The pages that show a conversation. Each has an optional `id` parameter. */
export const CONVERSATION_ROUTES = {
  chat: 'chat-id',
  council: 'laboratory-council-id',
  research: 'laboratory-agentic-research-id',
} as const

export type ConversationSurface = keyof typeof CONVERSATION_ROUTES

export function surfaceOfRoute({ name }: NamedRoute): ConversationSurface {
  if (name === CONVERSATION_ROUTES.council) return 'council'
  return name === CONVERSATION_ROUTES.research ? 'research' : 'chat'
}

export const isLaboratoryRoute = (route: NamedRoute) => surfaceOfRoute(route) !== 'chat'

/** The route of a new conversation of the same kind. */
export const newConversationRoute = (route: NamedRoute) => ({
  name: CONVERSATION_ROUTES[surfaceOfRoute(route)],
  // As parsed from a path without id, so that the router treats both as the same location.
  params: { id: '' },
})
