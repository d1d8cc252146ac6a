export const SUMMARY_WORD_LIMIT = 800

/** Japanese, Chinese and Thai put no spaces between words. */
const WITHOUT_SPACES = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Thai}]/u

export function countWords(text: string): number {
  const chunks = text.trim().split(/\s+/).filter(Boolean)
  if (!WITHOUT_SPACES.test(text)) return chunks.length
  const segmenter = new Intl.Segmenter(undefined, { granularity: 'word' })
  const wordsIn = (chunk: string) =>
    WITHOUT_SPACES.test(chunk)
      ? Array.from(segmenter.segment(chunk)).filter(({ isWordLike }) => isWordLike).length
      : 1
  return chunks.reduce((count, chunk) => count + wordsIn(chunk), 0)
}

export function canSaveSummary(text: string, savedSummary: string): boolean {
  const words = countWords(text)
  return text !== savedSummary && words > 0 && words <= SUMMARY_WORD_LIMIT
}
