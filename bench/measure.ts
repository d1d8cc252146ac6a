import type { Browser, Page } from '@playwright/test'

export interface Bench {
  browser: Browser
  app: string
  service: string
  /** A window of a person who is signed in. */
  signIn(): Promise<Page>
}

export interface Measurement {
  what: string
  measured: number
  budget: number
  unit: string
}

/** Files in `rows/` export a function of this kind; each gives one or more lines of the table. */
export type Measure = (bench: Bench) => Promise<Measurement[]>
