/** Addresses that searches and tools bring lead out only over the web; others are shown as text. */
export function webAddress(url: string): string | undefined {
  return /^https?:\/\//i.test(url) && URL.canParse(url) ? url : undefined
}

/** The site's name as people say it; the text itself when it is no address. */
export function displayHost(url: string): string {
  const host = URL.canParse(url) ? new URL(url).hostname : ''
  return host.replace(/^www\./, '') || url
}
