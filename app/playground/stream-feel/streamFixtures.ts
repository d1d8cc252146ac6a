/*
 * Collects the texts that can be streamed, each with a label and a note on what it exercises. The
 * `?raw` imports bring files in as strings, so the Markdown arrives unrendered.
 */
import arabicArticle from '@/site/knowledge/bodies/context-compaction/ar.md?raw'
import englishArticle from '@/site/knowledge/bodies/context-compaction/en.md?raw'
import { MARKDOWN_STRESS_DOCUMENT } from '../markdown-stream/markdownStressDocument'
import staccatoBlock from './staccatoBlock.txt?raw'

/**
 * One block followed by three more copies, numbered 2 to 4 under their own headings. The line
 * breaks are converted last so that the joins and the headings get CRLF endings as well.
 */
const STACCATO_DOCUMENT = [staccatoBlock, ...[2, 3, 4].map((copy) => `## Copy ${copy}\n\n${staccatoBlock}`)]
  .join('\n')
  .replaceAll('\n', '\r\n')

export const STREAM_FEEL_FIXTURES = {
  prose: {
    label: 'Prose',
    text: englishArticle,
    note: 'A real knowledge article — headings, lists, emphasis, no fences. The reading case.',
  },
  staccato: {
    label: 'Staccato',
    text: STACCATO_DOCUMENT,
    note: 'Many short blocks — one-line paragraphs, headings, bullets. Node churn per second, not characters.',
  },
  torture: {
    label: 'Torture',
    text: MARKDOWN_STRESS_DOCUMENT,
    note: 'Code, diagrams, math and tables. Heavy nodes and the honest cost of them.',
  },
  rtl: {
    label: 'Arabic (RTL)',
    text: arabicArticle,
    note: 'The same article in Arabic — reveal edge and node entry under RTL.',
  },
}

export type StreamFixtureKey = keyof typeof STREAM_FEEL_FIXTURES
