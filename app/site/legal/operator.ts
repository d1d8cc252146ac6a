/** What the legal texts say about whoever runs Zorvan. Samples: set `isDraft` to false once a lawyer has read both. */
export const OPERATOR = {
  isDraft: true,
  company: 'Zorvan Example Ltd.',
  storeName: 'Zorvan: AI Chat',
  privacyTeam: 'Zorvan Privacy Team',
  termsDate: '2026-08-13',
  deletionDate: '2026-08-13',
  processingTime: '30 days',
  retention: { billing: '7 years', security: '12 months', backups: '90 days' },
}

export const formatLegalDate = (isoDate: string, locale: string) =>
  new Date(isoDate).toLocaleDateString(locale, { dateStyle: 'long', timeZone: 'UTC' })
