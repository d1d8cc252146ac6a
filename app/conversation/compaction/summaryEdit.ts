export const SUMMARY_WORD_LIMIT = 800

export function countWords(text: string): number {
  return text.trim().split(/\s+/).filter(Boolean).length
}

export function canSaveSummary(text: string, savedSummary: string): boolean {
  const words = countWords(text)
  return text !== savedSummary && words > 0 && words <= SUMMARY_WORD_LIMIT
}
