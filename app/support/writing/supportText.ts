import { withDiagnostics } from '@api/supportMessage'

export const SUPPORT_TOPICS = ['account', 'billing', 'bug', 'privacy', 'other'] as const
export const SUPPORT_TICKET_MIN_LENGTH = 20
export const SUPPORT_MAX_LENGTH = 4000

const USER_AGENT_LENGTH = 200

export type SupportTopic = (typeof SUPPORT_TOPICS)[number]

/** What the staff need to know of the writer and their device. */
export interface SupportContext {
  name?: string
  email?: string
  uid?: string
  appVersion?: string
  platform: string
  locale: string
  page: string
  userAgent: string
}

export function validateSupportBody(body: string, minLength: number) {
  const { length } = body.trim()
  if (length < minLength) return 'too-short'
  return length > SUPPORT_MAX_LENGTH ? 'too-long' : null
}

export function supportContextLines(context: SupportContext) {
  const values = {
    Account: `${context.name ?? ''} ${context.email ? `<${context.email}>` : ''}`,
    'User ID': context.uid,
    Version: context.appVersion,
    Platform: context.platform,
    Locale: context.locale,
    Page: context.page,
    Browser: context.userAgent.slice(0, USER_AGENT_LENGTH),
  }
  return Object.entries(values).flatMap(([label, value = '']) => {
    const oneLine = value.replace(/\s+/g, ' ').trim()
    return oneLine ? `${label}: ${oneLine}` : []
  })
}

export const composeSupportTicketBody = (topic: SupportTopic, body: string, context: SupportContext) =>
  withDiagnostics(body.trim(), [`Topic: ${topic}`, ...supportContextLines(context)])
