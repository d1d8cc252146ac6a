import type { CallOptions } from '@api/client'

/** Where the user probably is, so that a model can answer for the place: "Buenos Aires (timezone: America/…)". */
export function userLocationOptions(zone = Intl.DateTimeFormat().resolvedOptions().timeZone): [CallOptions?] {
  if (!zone) return []
  const city = zone.split('/').at(-1)?.replaceAll('_', ' ') || zone
  return [{ headers: { 'x-user-location': `${city} (timezone: ${zone})` } }]
}
