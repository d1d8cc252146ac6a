import type { Message } from '../../api/records'
import { attachmentsFromParts } from '../../app/content/attachments/partAttachments'
import { type Direction, textDirection } from '../../app/ui/text/textDirection'
import { modelTitle } from '../models'
import { ServiceError } from '../route'
import { toCsv } from './csv'
import { startTypesetter, type Typeset } from './formulas'
import { toHtml } from './html'
import { toMarkdown } from './markdown'
import { toPdf } from './pdf/toPdf'
import { withEvidence } from './withEvidence'

/** One message as every format shows it. */
export interface ExportedMessage {
  author: string
  role: Message['role']
  content: string
  /** What was attached or made, by name and address. */
  files: { name: string; url: string }[]
  createdAt: string
}

/** `around` is the direction of a conversation in which short questions and Latin names follow the rest. */
type Writer = (
  title: string,
  messages: ExportedMessage[],
  typeset: Typeset,
  around?: Direction,
) => string | Promise<string | Uint8Array<ArrayBuffer>>

const FORMATS: Record<string, [mediaType: string, write: Writer]> = {
  markdown: ['text/markdown', toMarkdown],
  html: ['text/html', toHtml],
  json: ['application/json', (title, messages) => JSON.stringify({ title, messages }, null, 2)],
  csv: ['text/csv', toCsv],
  pdf: ['application/pdf', toPdf],
}

export async function exportMessages(
  format: string | undefined,
  title: string,
  messages: Message[],
  locale: string,
) {
  const chosen = format && Object.hasOwn(FORMATS, format) && FORMATS[format]
  if (!chosen) throw new ServiceError(422, 'EXPORT_FORMAT_UNKNOWN')
  const [mediaType, write] = chosen
  const opening = [title, ...messages.map(({ content }) => content.slice(0, 100))].join(' ')
  const around = textDirection(opening) === 'rtl' ? 'rtl' : undefined
  const exported = messages.map((message) => toExported(message, locale))
  const { typeset, stop } = startTypesetter()
  const body = await Promise.resolve(write(title, exported, typeset, around)).finally(stop)
  const charset = typeof body === 'string' ? '; charset=utf-8' : ''
  return new Response(body, {
    headers: {
      'content-type': `${mediaType}${charset}`,
      'content-disposition': 'attachment',
      'x-content-type-options': 'nosniff',
    },
  })
}

const toExported = (message: Message, locale: string): ExportedMessage => ({
  author: message.role === 'USER' ? (message.userName ?? '') : modelTitle(message.modelName, locale),
  role: message.role,
  content: message.role === 'USER' ? message.content : withEvidence(message, locale),
  files: attachmentsFromParts(message.contentParts).map(({ filename, url }) => ({
    name: filename ?? url.split('/').at(-1)!,
    url,
  })),
  createdAt: message.createdAt,
})
