const YEAR_SECONDS = 31_536_000

export const readCookie = (name: string) => document.cookie.match(new RegExp(`(?:^|; )${name}=([^;]*)`))?.[1]

/** Null deletes it. */
export function writeCookie(name: string, value: string | null) {
  // biome-ignore lint/suspicious/noDocumentCookie: read by the page before any script of ours runs
  document.cookie = `${name}=${value ?? ''}; path=/; max-age=${value === null ? 0 : YEAR_SECONDS}; samesite=lax`
}
