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
  /** A proxy host of the operator. */
  apiHost?: string
  uiHost?: string
}

export interface ProductAnalytics {
  capture(event: string, properties?: EventProperties): void
  identify(uid: string, set: EventProperties, setOnce: EventProperties): void
  reset(): void
  /** The user id that the library has stored, possibly from an earlier visit. Empty if there is none. */
  identifiedUid(): string
}

export const TAG_NAMES = ['googleAnalytics', 'gtm', 'meta'] as const
export type TagName = (typeof TAG_NAMES)[number]

/** Sends a command to a marketing tag. */
export type Tag = (...command: unknown[]) => void

/** `scripts` of the runtime config. A service without an id isn't loaded. */
export type AnalyticsScripts = { posthog?: ProductAnalyticsSettings } & {
  [Name in TagName]?: { id: string }
}

/** Loaders for the third-party scripts. They reject if the script is blocked. */
export interface AnalyticsVendors {
  loadProductAnalytics(settings: ProductAnalyticsSettings, filter: EventFilter): Promise<ProductAnalytics>
  loadTag(name: TagName, id: string): Promise<Tag>
}

declare global {
  interface Window {
    analyticsDouble?: AnalyticsVendors
  }
}
