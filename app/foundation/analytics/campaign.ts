import type { LocationQuery } from 'vue-router'
import { deviceStorage } from '../preferences/storage'

type UtmParams = Record<string, string>

const UTM_KEY = 'ombrix:utm-query-params'

export function getUtmQueryParams(query: Record<string, unknown>): UtmParams {
  const params: UtmParams = {}
  for (const [key, values] of Object.entries(query)) {
    const name = key.toLowerCase()
    const value = [values].flat().find((each): each is string => typeof each === 'string' && !!each.trim())
    if (name.startsWith('utm_') && value) params[name] = value.trim()
  }
  return params
}

/** Stores the campaign parameters of the URL, if it has any. */
export function rememberCampaign(query: LocationQuery) {
  const params = getUtmQueryParams(query)
  if (Object.keys(params).length > 0) deviceStorage.write(UTM_KEY, JSON.stringify(params))
}

/** The campaign stored last. */
export function readCampaign(): UtmParams {
  try {
    return getUtmQueryParams(JSON.parse(deviceStorage.read(UTM_KEY) ?? '{}'))
  } catch {
    return {}
  }
}
