import type { Message } from '../../api/records'
import { attachmentsFromParts } from '../../app/content/attachments/partAttachments'
import { modelTitle } from '../models'
import { ServiceError } from '../route'
import { toCsv } from './csv'
import { toHtml } from './html'
import { toMarkdown } from './markdown'
import { toPdf } from './pdf/toPdf'

/** One message as every format shows it. */
export interface ExportedMessage {
  author: string
  role: Message['role']
  content: string
  /** What was attached or made, by name and address. */
  files: { name: string; url: string }[]
  createdAt: string
}

type Writer = (
  title: string,
  messages: ExportedMessage[],
) => string | Promise<string | Uint8Array<ArrayBuffer>>

const FORMATS: Record<string, [mediaType: string, write: Writer]> = {
  markdown: ['text/markdown', toMarkdown],
  html: ['text/html', toHtml],
  json: ['application/json', (title, messages) => JSON.stringify({ title, messages }, null, 2)],
  csv: ['text/csv', toCsv],
  pdf: ['application/pdf', toPdf],
}

export async function exportMessages(format: string | undefined, title: string, messages: Message[]) {
  const chosen = format && Object.hasOwn(FORMATS, format) && FORMATS[format]
  if (!chosen) throw new ServiceError(422, 'EXPORT_FORMAT_UNKNOWN')
  const [mediaType, write] = chosen
  const body = await write(title, messages.map(toExported))
  const charset = typeof body === 'string' ? '; charset=utf-8' : ''
  return new Response(body, {
    headers: {
      'content-type': `${mediaType}${charset}`,
      'content-disposition': 'attachment',
      'x-content-type-options': 'nosniff',
    },
  })
}

const toExported = (message: Message): ExportedMessage => ({
  author: message.role === 'USER' ? (message.userName ?? '') : modelTitle(message.modelName),
  role: message.role,
  content: message.content,
  files: attachmentsFromParts(message.contentParts).map(({ filename, url }) => ({
    name: filename ?? url.split('/').at(-1)!,
    url,
  })),
  createdAt: message.createdAt,
})
