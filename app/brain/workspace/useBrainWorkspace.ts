import { refDebounced } from '@vueuse/core'
import { computed, type InjectionKey, inject, provide, ref, shallowRef } from 'vue'
import { type RouteLocationNormalized, useRoute } from 'vue-router'
import { useLocale } from '@/foundation/i18n/i18n'
import { usePreference } from '@/foundation/preferences/preferences'
import { isBrainNotFound } from '@/server-state/brain/brainErrors'
import {
  MOST_FOUND_ENTRIES,
  useBrainEntrySearchQuery,
  useBrainGraphQuery,
  useBrainQuery,
} from '@/server-state/brain/brainQueries'
import { useBrainPermissions } from '@/server-state/brain/useBrainPermissions'
import { useAuthState } from '@/session/state/useAuthState'
import { type BrainFocusRequest, buildBrainGraphView } from '../map/graphView'
import { rankBrainIndexRows } from './index/rankRows'
import { useEntryDraft } from './inspector/useEntryDraft'
import { useBrainDeletion } from './useBrainDeletion'

/** The overlay or the page. They store the selection in different parts of the URL. */
interface BrainHost {
  brainId: string
  /** The selected entry in a URL. */
  entryAt: (route: RouteLocationNormalized) => string | null
  selectEntry: (entryId: string) => Promise<unknown>
  clearEntry: () => Promise<unknown>
  onDeleted: () => void
}

type BrainWorkspaceState = ReturnType<typeof provideBrainWorkspace>

const KEY: InjectionKey<BrainWorkspaceState> = Symbol('brain-workspace')

/** Shared by the wide and the narrow layout, so that search, edit and map survive a resize. */
export function provideBrainWorkspace(host: BrainHost) {
  const { brainId, entryAt } = host
  const detailQuery = useBrainQuery(brainId)
  const graphQuery = useBrainGraphQuery(brainId)
  const edit = useEntryDraft(entryAt)
  const { deleteBrain, isDeleting, isOwnDeletion } = useBrainDeletion(brainId, () => {
    edit.end()
    host.onDeleted()
  })

  const isGone = computed(() => !isOwnDeletion.value && isBrainNotFound(detailQuery.error.value))
  /** Whether the dialog for the Brain's name and description is open. */
  const isEditingDetails = ref(false)
  const isWriting = () => edit.hasUnsavedDraft.value || isEditingDetails.value
  /** If the Brain is deleted elsewhere, an unsaved text stays on screen, also after a reload. */
  const notFound = computed(() => isGone.value && !isWriting())
  const detail = computed(() => (notFound.value ? undefined : detailQuery.data.value))
  const graph = graphQuery.data
  const view = computed(() => buildBrainGraphView(graph.value ?? { nodes: [], edges: [] }))
  const entryTotal = computed(() => graph.value?.nodes.length ?? detail.value?.entryCount ?? 0)
  const { workspaceQuery, canWriteBrains } = useBrainPermissions(() => detail.value?.workspaceId)

  // Prefetches the map's code while the entries load. The canvas handles failures.
  import('../map/createBrainMap').catch(() => {})

  const term = ref('')
  const trimmedTerm = computed(() => term.value.trim())
  const searchedTerm = refDebounced(trimmedTerm, 300)
  const searchQuery = useBrainEntrySearchQuery(brainId, searchedTerm)
  const isSearching = computed(() => trimmedTerm.value !== '')
  const sort = usePreference('brainIndexSort')
  const { locale } = useLocale()
  // The index counts links as the map does: without those whose other end is missing.
  const entries = computed(
    () =>
      graph.value?.nodes.map((node, index) => ({ ...node, linkCount: view.value.nodes[index]!.degree })) ??
      [],
  )
  const rows = computed(() =>
    rankBrainIndexRows(entries.value, {
      sort: sort.value,
      language: locale.value.language,
      term: term.value,
      hits: searchQuery.data.value?.entries,
    }),
  )

  const route = useRoute()
  const { uid } = useAuthState()
  const state = {
    ...host,
    /** Null until the session has been read, since a draft belongs to a person. */
    selectedEntryId: computed(() => (uid.value ? entryAt(route) : null)),
    detailQuery,
    graphQuery,
    detail,
    isGone,
    notFound,
    view,
    entryTotal,
    isEmpty: computed(() => detail.value !== undefined && entryTotal.value === 0),
    members: computed(() => workspaceQuery.data.value?.members),
    canWriteBrains,
    term,
    sort,
    rows,
    isSearching,
    isSearchPending: computed(
      () => isSearching.value && (trimmedTerm.value !== searchedTerm.value || searchQuery.isLoading.value),
    ),
    /** The search returns only the closest entries. */
    hasMoreMatches: computed(() => (searchQuery.data.value?.entries.length ?? 0) >= MOST_FOUND_ENTRIES),
    matchedIds: computed(() => (isSearching.value ? new Set(rows.value.map(({ id }) => id)) : null)),
    /** What the narrow layout shows, `index` or `map`. */
    reading: ref('index'),
    /** The entry to which the map moves. */
    focusRequest: shallowRef<BrainFocusRequest | null>(null),
    edit,
    isEditingDetails,
    deleteBrain,
    isDeleting,
  }
  provide(KEY, state)
  return state
}

export function useBrainWorkspace(): BrainWorkspaceState {
  const state = inject(KEY)
  if (!state) throw new Error('A part of a Brain stands outside its overlay or page')
  return state
}
