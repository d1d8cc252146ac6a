/*
 * Holds the sample conversation and the design list for comparing headers of a shared chat. The
 * title, label and count are constants, so that each design can be judged on the same content. The
 * transcript and the design descriptions are plain data, built once when the module loads.
 */
import type { Design } from '../frame/design'
import { alternatingTurns } from '../mock-chat/alternatingTurns'

/**
 * The union also has "current", which has no entry in the candidate list below.
 */
export type SharedHeaderVariant =
  'current' | 'merged' | 'stacked' | 'slim' | 'floating' | 'masthead' | 'attribution'

export const SHARED_DEMO_TITLE = 'How can we serve cached data offline?'
export const SHARED_LABEL = 'Shared conversation'
/**
 * Fixed text, not counted from the transcript, which has only eight texts.
 */
export const MESSAGE_COUNT = '76 messages'
/**
 * Reads "Shared conversation · 76 messages", so a change to either part carries over.
 */
export const SHARED_SUBTITLE = `${SHARED_LABEL} · ${MESSAGE_COUNT}`

/**
 * Questions and answers take turns, starting with a question. Add or remove them in pairs, or the
 * later texts change sides.
 */
export const SHARED_DEMO_TRANSCRIPT = alternatingTurns('t', [
  'Can the app show its last data when the network is gone?',
  'Yes. Write the query cache to the device and restore it before the first render. Reads then answer from there while the refetch waits.',
  'Where should it be stored?',
  'In IndexedDB. Local storage is synchronous and small, and a few long conversations would fill it.',
  'How do I keep stale data from living for ever?',
  'Give the stored cache a maximum age and the version of the build. Throw it away when either does not match. Clear it at sign-out, too.',
  'And what about writes made offline?',
  'Keep them in a queue with an id of their own. Send them in order once the connection is back, and let the server ignore repeats.',
])

/**
 * The titles carry the letters A to F in list order, so inserting or moving a design means
 * relettering those after it. Only the stacked design is marked as recommended. The type argument
 * rejects a variant that the union doesn't name.
 */
export const SHARED_HEADER_CANDIDATES: Design<SharedHeaderVariant>[] = [
  {
    variant: 'merged',
    title: 'A · Merged single bar',
    blurb:
      'The two bars fold into one, with the title where the label was. The label survives as a quiet badge beside the count. Long titles truncate earliest here.',
  },
  {
    variant: 'stacked',
    title: 'B · Centered stack — in production since 2026-08-06',
    recommended: true,
    blurb:
      'The grammar of a messaging app: the title centred over label and count, clear of the controls. Centred truncation suits long technical titles least. The end column waits for actions.',
  },
  {
    variant: 'slim',
    title: 'C · Slim strip',
    blurb:
      'The conservative change: the second bar collapses to one quiet line. There are still two separators, and the page still says twice that it is shared.',
  },
  {
    variant: 'floating',
    title: 'D · Floating title pill',
    blurb:
      'The second bar becomes a pill over the transcript that retreats once the viewer scrolls. Until then it covers the opening line.',
  },
  {
    variant: 'masthead',
    title: 'E · Collapsing masthead',
    blurb:
      'The title opens the scroll and wraps instead of truncating. Once it has scrolled away it takes over the bar. The richest to build: the bar needs the scroll signal.',
  },
  {
    variant: 'attribution',
    title: 'F · Title first, brand demoted',
    blurb:
      'The document outranks the brand, which steps back to a chip at the end. Brand recall is weaker, and the back arrow loses the home link beside it.',
  },
]
