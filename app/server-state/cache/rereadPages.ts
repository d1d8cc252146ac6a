import type { InfiniteData } from '@tanstack/vue-query'

export interface Paging<Page, PageParam> {
  initialPageParam: PageParam
  getNextPageParam: (page: Page, pages: Page[], pageParam: PageParam) => PageParam | null | undefined
  /** Whether a fresh page covers the end of the cached ones. New records push old ones to later pages. */
  reachesEndOf?: (cached: InfiniteData<Page, PageParam>, page: Page) => boolean
}

/** Limits a refetch after many new records. */
const MAX_EXTRA_PAGES = 10

/** Reads the cached pages from the start. `withNextPage` adds the one after them. */
export async function rereadPages<Page, PageParam>(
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
