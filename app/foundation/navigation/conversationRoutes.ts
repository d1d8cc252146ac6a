import type { RouteLocationNormalizedLoaded } from 'vue-router'

type NamedRoute = Pick<RouteLocationNormalizedLoaded, 'name'>

/** The pages that show a conversation; each takes an optional `id`. */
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

/** A new conversation of the kind that the route shows. */
export const newConversationRoute = (route: NamedRoute) => ({
  name: CONVERSATION_ROUTES[surfaceOfRoute(route)],
  // As the router reads it from a path without id, so that it sees both as one location.
  params: { id: '' },
})
