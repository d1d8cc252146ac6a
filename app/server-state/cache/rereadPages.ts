import type { InfiniteData, Query } from '@tanstack/vue-query'

export interface Paging<Page, PageParam> {
  initialPageParam: PageParam
  getNextPageParam: (page: Page, pages: Page[], pageParam: PageParam) => PageParam | null | undefined
  /** Whether a fresh page covers the end of the cached ones. New records push old ones to later pages. */
  reachesEndOf?: (cached: InfiniteData<Page, PageParam>, page: Page) => boolean
  /** The total number of records. When it has changed, numbered pages have shifted and all are refetched. */
  countAll?: (page: Page) => number
  /** Merges a refetched first page into the cached pages, or returns undefined. Not used after missed events. */
  renew?: (cached: InfiniteData<Page, PageParam>, first: Page) => InfiniteData<Page, PageParam> | undefined
}

/** Limits a refetch after many new records. */
const MAX_EXTRA_PAGES = 10

/** The cheapest way to refetch cached pages. Undefined: read as for the first time. */
export function planReread<Page, PageParam>(
  { state }: Query,
  read: (pageParam: PageParam) => Promise<Page>,
  paging: Paging<Page, PageParam>,
  { withNextPage }: { withNextPage: boolean },
) {
  const cached = state.data as InfiniteData<Page, PageParam> | undefined
  const { countAll, renew, initialPageParam } = paging
  if (!cached || (cached.pages.length < 2 && !withNextPage && !renew)) return undefined
  const readAll = () => rereadPages(cached, read, paging, { withNextPage })
  // Invalidated pages may have shifted or missed events, so all of them are refetched.
  if (state.isInvalidated || (withNextPage && !state.fetchMeta?.fetchMore)) return readAll
  if (withNextPage)
    return countAll && (async () => (await readNext(cached, read, paging, countAll)) ?? readAll())
  return renew && (async () => renew(cached, await read(initialPageParam)) ?? readAll())
}

/** Adds the page after the cached ones. Undefined if they have shifted. */
async function readNext<Page, PageParam>(
  cached: InfiniteData<Page, PageParam>,
  read: (pageParam: PageParam) => Promise<Page>,
  { getNextPageParam }: Paging<Page, PageParam>,
  countAll: (page: Page) => number,
) {
  const { pages, pageParams } = cached
  const pageParam = getNextPageParam(pages.at(-1)!, pages, pageParams.at(-1)!)
  if (pageParam === null || pageParam === undefined) return cached
  const page = await read(pageParam)
  if (countAll(page) !== countAll(pages[0]!)) return undefined
  return { pages: [...pages, page], pageParams: [...pageParams, pageParam] }
}

/** Reads the cached pages from the start. `withNextPage` adds the one after them. */
async function rereadPages<Page, PageParam>(
  cached: InfiniteData<Page, PageParam>,
  read: (pageParam: PageParam) => Promise<Page>,
  { initialPageParam, getNextPageParam, reachesEndOf = () => true }: Paging<Page, PageParam>,
  { withNextPage }: { withNextPage: boolean },
): Promise<InfiniteData<Page, PageParam>> {
  const pages: Page[] = []
  const pageParams: PageParam[] = []
  let next: PageParam | null | undefined = initialPageParam

  async function readNext() {
    const pageParam = next as PageParam
    const page = await read(pageParam)
    pages.push(page)
    pageParams.push(pageParam)
    next = getNextPageParam(page, pages, pageParam)
    return page
  }
  const hasNext = () => next !== null && next !== undefined
  function isCovered(page: Page) {
    const extra = pages.length - cached.pages.length
    return extra >= MAX_EXTRA_PAGES || (extra >= 0 && reachesEndOf(cached, page))
  }

  let last = await readNext()
  while (hasNext() && !isCovered(last)) last = await readNext()
  if (withNextPage && hasNext()) await readNext()
  return { pages, pageParams }
}
