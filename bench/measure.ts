import type { Browser, Page } from '@playwright/test'
import type { apiClient } from '../tests/apiClient.ts'
import type { Account } from './signIn.ts'

export interface Bench {
  browser: Browser
  app: string
  /** A window of a person who is signed in; without a name, of one with many conversations. */
  signIn(person?: Account): Promise<Page>
  /** A new person with a workspace to fill. */
  createPerson(): Promise<Account & { uid: string }>
  /** Answers the newest of the conversations that were added. */
  fillWorkspace(size: { uid: string; conversations: number; messages: number }): Promise<string>
  fillUsage(size: { uid: string; records: number }): Promise<void>
  /** Adds Brains of 60, of 450 and of `archived` entries, and returns their ids. */
  fillBrains(uid: string, archived?: number): Promise<Record<'bakery' | 'interviews' | 'archive', string>>
  /** Calls the service for the page's user, like another device. */
  apiOf(page: Page): ReturnType<typeof apiClient>
  /** Lets the service answer with these chunks, 60 a second. Resolves after the last one. */
  dictate(answer: {
    asker: Account
    conversationId: string
    question?: string
    chunks: string[]
  }): Promise<void>
}

export interface Measurement {
  what: string
  measured: number
  /** The same done on an empty page, in the same run: what this machine needs at least. */
  bare?: number
  budget: number
  unit: string
}

/** Files in `rows/` export a function of this kind; each gives one or more lines of the table. */
export type Measure = (bench: Bench) => Promise<Measurement[]>
