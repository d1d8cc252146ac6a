import { onScopeDispose, watch } from 'vue'
import { createOlderPageRequests, type OlderPagesState } from './olderPageRequests'

export function useOlderPageRequests(state: () => OlderPagesState, ask: () => void) {
  const requests = createOlderPageRequests(ask)
  watch(state, requests.update, { immediate: true, deep: true })
  onScopeDispose(requests.stop)
  return { scrolled: requests.scrolled }
}
