import type { CallOptions } from '@api/client'

/** The user's likely place, from the time zone, for the model: "Buenos Aires (timezone: America/…)". */
export function userLocationOptions(zone = Intl.DateTimeFormat().resolvedOptions().timeZone): [CallOptions?] {
  if (!zone) return []
  const city = zone.split('/').at(-1)?.replaceAll('_', ' ') || zone
  return [{ headers: { 'x-user-location': `${city} (timezone: ${zone})` } }]
}
