import type { UsageRecord } from '@api/records'

export type UsageView = 'per-step' | 'by-feature'

export interface UsageTableRow {
  key: string
  featureName: string
  usedStars: number
  createdAt?: string
}

export interface UsageSorting {
  column: 'featureName' | 'usedStars'
  isDescending: boolean
}

export const INITIAL_SORTING: Record<UsageView, UsageSorting | null> = {
  'per-step': null,
  'by-feature': { column: 'featureName', isDescending: false },
}

/** One row per record, the newest first, or one per feature with its sum. */
export function usageRows(records: UsageRecord[], view: UsageView, unknownName: string): UsageTableRow[] {
  const rows = records.map((record) => ({
    key: record.id,
    featureName: record.featureName?.trim() || unknownName,
    usedStars: record.usedStars,
    createdAt: record.createdAt,
  }))
  if (view === 'per-step') return rows.sort((a, b) => timeOf(b.createdAt) - timeOf(a.createdAt))

  const sums = new Map<string, number>()
  for (const { featureName, usedStars } of rows)
    sums.set(featureName, (sums.get(featureName) ?? 0) + usedStars)
  return [...sums].map(([featureName, usedStars]) => ({ key: featureName, featureName, usedStars }))
}

export function sortUsageRows(rows: UsageTableRow[], sorting: UsageSorting | null, locale: string) {
  if (!sorting) return rows
  const { compare } = new Intl.Collator(locale, { numeric: true })
  const ascending = (a: UsageTableRow, b: UsageTableRow) =>
    sorting.column === 'usedStars' ? a.usedStars - b.usedStars : compare(a.featureName, b.featureName)
  return rows.toSorted((a, b) => (sorting.isDescending ? ascending(b, a) : ascending(a, b)))
}

/** An unreadable time sorts last. */
const timeOf = (text: string) => Date.parse(text) || 0
