import { gzipSync } from 'node:zlib'
import type { Page, Response } from '@playwright/test'
import type { Measure } from '../measure.ts'

/** What must arrive before a page is of use. */
export const measure: Measure = async ({ browser, app, signIn }) => {
  const visitor = await browser.newPage()
  const signInBytes = await scriptBytes(visitor, `${app}/auth/sign-in`, 'input[type="email"]')
  const styleBytes = await blockingStyleBytes(app)
  const person = await signIn()
  const address = await openConversation(person, app)
  const reader = await person.context().newPage()
  const conversationBytes = await scriptBytes(reader, address, '[data-message-id]')
  return [
    { what: 'JavaScript before sign-in, gzip', measured: signInBytes / 1024, budget: 168, unit: 'KB' },
    {
      what: 'JavaScript before a conversation, gzip',
      measured: conversationBytes / 1024,
      budget: 345,
      unit: 'KB',
    },
    { what: 'blocking style sheet, gzip', measured: styleBytes / 1024, budget: 70, unit: 'KB' },
  ]
}

async function blockingStyleBytes(app: string) {
  const read = async (path: string) => (await fetch(`${app}${path}`)).text()
  const links = [...(await read('/')).matchAll(/<link rel="stylesheet"[^>]* href="([^"]+)"/g)]
  const sheets = await Promise.all(links.map(([, path]) => read(path!)))
  return sheets.reduce((sum, sheet) => sum + gzipSync(sheet).length, 0)
}

async function openConversation(page: Page, app: string) {
  await page.goto(`${app}/chat`)
  await page.locator('a[href^="/chat/"]').first().click()
  await page.locator('[data-message-id]').last().waitFor()
  return page.url()
}

/** Counts what the page had asked for when the first `wanted` element stood in it. */
export async function scriptBytes(page: Page, address: string, wanted: string) {
  const scripts = new Map<string, Response>()
  page.on('response', (response) => {
    if (/\.js(\?|$)/.test(response.url())) scripts.set(response.url(), response)
  })
  await page.addInitScript((selector) => {
    performance.setResourceTimingBufferSize(2000)
    const observer = new MutationObserver(() => {
      if (!document.querySelector(selector)) return
      performance.mark('usable')
      observer.disconnect()
    })
    observer.observe(document, { childList: true, subtree: true })
  }, wanted)
  await page.goto(address)
  await page.locator(wanted).last().waitFor()
  const asked = await page.evaluate(() => {
    const usable = performance.getEntriesByName('usable')[0]!.startTime
    return performance
      .getEntriesByType('resource')
      .filter(({ startTime }) => startTime < usable)
      .map(({ name }) => name)
  })
  // Late modules are fetched, and then imported from the browser's cache.
  const bodies = await Promise.all([...new Set(asked)].map((url) => scripts.get(url)?.body() ?? ''))
  return bodies.reduce((sum, body) => sum + (body ? gzipSync(body).length : 0), 0)
}
