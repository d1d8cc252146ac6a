import type { Asset, AssetPage } from '@api/records'
import type { InfiniteData } from '@tanstack/vue-query'

export type AssetPages = InfiniteData<AssetPage, number>

/** The position of a removed file, to restore it there. */
export interface AssetPlace {
  page: number
  position: number
  asset: Asset
}

const changePages = (
  data: AssetPages,
  difference: number,
  assetsOf: (assets: Asset[], page: number) => Asset[],
): AssetPages => ({
  ...data,
  pages: data.pages.map((page, index) => ({
    ...page,
    assets: assetsOf(page.assets, index),
    totalItems: Math.max(0, page.totalItems + difference),
  })),
})

export function findAsset(data: AssetPages | undefined, id: string): AssetPlace | null {
  for (const [page, { assets }] of (data?.pages ?? []).entries()) {
    const position = assets.findIndex((asset) => asset.id === id)
    if (position >= 0) return { page, position, asset: assets[position]! }
  }
  return null
}

/** Prepends a new file; a listed one stays where it is. */
export function withAsset(data: AssetPages, asset: Asset): AssetPages {
  if (findAsset(data, asset.id)) {
    return changePages(data, 0, (assets) => assets.map((other) => (other.id === asset.id ? asset : other)))
  }
  return changePages(data, 1, (assets, page) => (page === 0 ? [asset, ...assets] : assets))
}

export const withoutAsset = (data: AssetPages, id: string): AssetPages =>
  findAsset(data, id) ? changePages(data, -1, (assets) => assets.filter((asset) => asset.id !== id)) : data

export function withAssetBack(data: AssetPages, { page, position, asset }: AssetPlace): AssetPages {
  if (!data.pages.length || findAsset(data, asset.id)) return data
  const home = Math.min(page, data.pages.length - 1)
  return changePages(data, 1, (assets, index) =>
    index === home ? assets.toSpliced(position, 0, asset) : assets,
  )
}
