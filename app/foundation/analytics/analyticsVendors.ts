export type EventProperties = Record<string, unknown>

export interface AnalyticsEvent {
  event: string
  properties: EventProperties
  $set?: EventProperties
  $set_once?: EventProperties
}

/** Null drops the event. */
export type EventFilter = <Event extends AnalyticsEvent>(event: Event | null) => Event | null

export interface ProductAnalyticsSettings {
  apiKey: string
  /** The operator's own host in front of the service. */
  apiHost?: string
  uiHost?: string
}

export interface ProductAnalytics {
  capture(event: string, properties?: EventProperties): void
  identify(uid: string, set: EventProperties, setOnce: EventProperties): void
  reset(): void
  /** Whom the library remembers, also from an earlier visit. Empty for nobody. */
  identifiedUid(): string
}

export const TAG_NAMES = ['googleAnalytics', 'gtm', 'meta'] as const
export type TagName = (typeof TAG_NAMES)[number]

/** Hands one command to a marketing tag. */
export type Tag = (...command: unknown[]) => void

/** The runtime record's `scripts`. A service without its id is never loaded. */
export type AnalyticsScripts = { posthog?: ProductAnalyticsSettings } & {
  [Name in TagName]?: { id: string }
}

/** The outside services. A load that is blocked rejects. */
export interface AnalyticsVendors {
  loadProductAnalytics(settings: ProductAnalyticsSettings, filter: EventFilter): Promise<ProductAnalytics>
  loadTag(name: TagName, id: string): Promise<Tag>
}

declare global {
  interface Window {
    analyticsDouble?: AnalyticsVendors
  }
}
