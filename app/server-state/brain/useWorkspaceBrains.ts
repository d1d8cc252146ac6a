import { computed } from 'vue'
import type { ReactiveFlag } from '../cache/usePrivateQuery'
import { useCurrentWorkspace } from '../workspaces/useCurrentWorkspace'
import { useBrainListQuery } from './brainQueries'

/** The loaded Brains of the current workspace, each once. */
export function useWorkspaceBrains(enabled?: ReactiveFlag) {
  const query = useBrainListQuery(useCurrentWorkspace().currentWorkspaceId, enabled)
  const brains = computed(() => {
    const rows = query.data.value?.pages.flatMap((page) => page.brains) ?? []
    return [...new Map(rows.map((brain) => [brain.id, brain])).values()]
  })

  /** A deletion shifts the pages, so fetching only the next one would skip a Brain. */
  async function loadMore() {
    if (query.isStale.value) await query.refetch()
    await query.fetchNextPage()
  }

  return { query, brains, total: computed(() => query.data.value?.pages[0]?.total ?? 0), loadMore }
}
