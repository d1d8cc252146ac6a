import type { ModelTag } from '@api/records'

/** The catalogue's colour goes into a style only when it is six hex digits. */
export function tagColor({ colorCode }: Pick<ModelTag, 'colorCode'>): string {
  return /^#[\da-f]{6}$/i.test(colorCode) ? colorCode : 'var(--metric-fallback)'
}
