import { sanitizeFileName } from '@/foundation/files/fileNames'
import { FENCE_EXTENSIONS } from './fenceExtensions'

const FILE_NAME_KEYS = ['title', 'filename', 'file', 'name', 'path']
const FILE_NAME = /\.[a-z][a-z\d]{0,11}$/i
const WRAPPING = /^["'`[\]{}(),\s]+|["'`[\]{}(),\s]+$/g

export interface FenceInfo {
  language: string
  filename?: string
}

/** Reads the words after a code fence: a language, and perhaps a file name in one of its many spellings. */
export function parseFenceInfo(info: string): FenceInfo {
  const [head = '', ...attributes] = info.match(/(?:"[^"]*"|'[^']*'|\S)+/g) ?? []
  const colon = head.indexOf(':')
  let language = head.toLowerCase()
  let filename: string | undefined

  if (colon > 0) {
    language = head.slice(0, colon).toLowerCase()
    filename = cleanFileName(head.slice(colon + 1))
  } else if (FILE_NAME.test(head) && !FENCE_EXTENSIONS.has(language)) {
    filename = cleanFileName(head)
    if (filename) language = extensionOf(filename).toLowerCase()
  }
  for (const attribute of attributes) filename ??= fileNameInAttribute(attribute)
  return { language, filename }
}

function fileNameInAttribute(attribute: string): string | undefined {
  const equals = attribute.indexOf('=')
  if (equals > 0) {
    const key = attribute.slice(0, equals).replace(WRAPPING, '').toLowerCase()
    return FILE_NAME_KEYS.includes(key) ? cleanFileName(attribute.slice(equals + 1)) : undefined
  }
  const word = attribute.replace(WRAPPING, '')
  return FILE_NAME.test(word) ? cleanFileName(word) : undefined
}

function cleanFileName(candidate: string): string | undefined {
  const name = sanitizeFileName(candidate.replace(WRAPPING, '').split(/[\\/]/).at(-1)!)
  return /[\p{L}\p{N}]/u.test(name) ? name : undefined
}

export function defaultCodeFileName(language: string): string {
  const extension = FENCE_EXTENSIONS.get(language)
  if (extension?.startsWith('.')) return extension.slice(1)
  return `code.${extension ?? (/^[a-z][a-z\d]{0,11}$/.test(language) ? language : 'txt')}`
}

/** The name under which a code block is saved. */
export function fileNameForFence(info: string): string {
  const { language, filename } = parseFenceInfo(info)
  const fallback = defaultCodeFileName(language)
  if (!filename) return fallback
  return FILE_NAME.test(filename) || !fallback.includes('.')
    ? filename
    : `${filename}.${extensionOf(fallback)}`
}

const extensionOf = (name: string) => name.slice(name.lastIndexOf('.') + 1)
