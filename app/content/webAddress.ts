/** Addresses that searches and tools bring lead out only over the web; others are shown as text. */
export function webAddress(url: string): string | undefined {
  return /^https?:\/\//i.test(url) && URL.canParse(url) ? url : undefined
}
