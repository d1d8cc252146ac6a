import type { Page } from '@playwright/test'

/** One frame: the first row in view, and where every row in view stands. */
interface Frame {
  first: string
  tops: Record<string, number>
}

declare global {
  interface Window {
    transcriptLog: Frame[]
  }
}

/**
 * Writes down, frame by frame, where the rows of the transcript stand on screen.
 * Call the result for how far the first row in view has moved from each frame to the next, up to now.
 */
export async function logTranscript(page: Page): Promise<() => Promise<number[]>> {
  await page.evaluate(() => {
    const root = document.querySelector('[data-virtual-scroll-root]')!
    const log: Frame[] = []
    window.transcriptLog = log
    // After the frame was painted: before that, rows that are new in it still stand at their estimates.
    const next = () => {
      if (window.transcriptLog === log) requestAnimationFrame(() => setTimeout(write))
    }
    const write = () => {
      const view = root.getBoundingClientRect()
      const rows = [...root.querySelectorAll<HTMLElement>('[data-row-key]')]
        .map((row) => ({ key: row.dataset.rowKey!, ...row.getBoundingClientRect().toJSON() }))
        .filter(({ top, bottom }) => bottom > view.top && top < view.bottom)
        .sort((a, b) => a.top - b.top)
      log.push({
        first: rows[0]?.key,
        tops: Object.fromEntries(rows.map(({ key, top }) => [key, top])),
      })
      next()
    }
    next()
  })
  // What moves from now on has a frame to start from.
  await page.waitForFunction(() => window.transcriptLog.length > 0)

  return async () => {
    const frames = await page.evaluate(() => window.transcriptLog)
    return frames.slice(1).flatMap(({ tops }, i) => {
      const { first, tops: before } = frames[i]!
      return first in tops ? [tops[first]! - before[first]!] : []
    })
  }
}
