export const CONVERSATION_EXPORT_FORMATS = ['markdown', 'pdf', 'html', 'json', 'csv'] as const

/** Includes bidi control characters, which can disguise `gpj.exe` as `exe.jpg`. */
const FORBIDDEN = /[<>:"/\\|?*\p{Cc}\u202a-\u202e\u2066-\u2069]/gu
const EDGES = /^[-_]+|[-_]+$/g

export const withoutForbiddenCharacters = (text: string) => text.replace(FORBIDDEN, '-')

const replaceForbidden = (text: string) => withoutForbiddenCharacters(text.trim()).replace(/\s+/g, '_')

/** Returns a valid file name on every system, never a path. May be empty. */
export const sanitizeFileName = (text: string) =>
  replaceForbidden(text)
    .replace(/^-+|-+$/g, '')
    .replace(/^\.+$/, '')

export const exportFormatName = (format: string) =>
  format === 'markdown' ? 'Markdown' : format.toUpperCase()

export const exportExtension = (format: string) => (format === 'markdown' ? 'md' : format)

export function buildExportFileName(
  title: string | null | undefined,
  format: string,
  fallback: string,
  suffix?: string,
) {
  // Cutting inside a surrogate pair would leave half a character.
  const cut = replaceForbidden(title ?? '')
    .slice(0, 80)
    .replace(/[\uD800-\uDBFF]$/, '')
  const base = cut.replace(EDGES, '')
  const name = /[\p{L}\p{N}]/u.test(base) ? base : fallback
  return `${name}${suffix ? `_${suffix}` : ''}.${exportExtension(format)}`
}

/** The beginning of a long name, for a sentence that goes on after it. */
export const shortFileName = (name: string) => name.replace(/^(.{18}).{4,}$/u, '$1…')
