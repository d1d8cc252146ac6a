/** Returns http(s) URLs from tool results. Others are shown as text. */
export function webAddress(url: string): string | undefined {
  return /^https?:\/\//i.test(url) && URL.canParse(url) ? url : undefined
}

/** The host without `www.`, or the text itself if it isn't a URL. */
export function displayHost(url: string): string {
  const host = URL.canParse(url) ? new URL(url).hostname : ''
  return host.replace(/^www\./, '') || url
}
