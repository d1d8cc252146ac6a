/*
 * Holds the playground's navigation as one static list of sections and derives two views from it:
 * a flat list of entries and a filtered copy of the sections. A small helper turns each page's
 * short name into its address. That address has to equal a key of `BENCHES` in `loadBench.ts`, or
 * the guard there makes the route fail its validation. Filtering builds new section objects, so
 * the static list stays whole between searches.
 */
import { createTextSearch } from '@/foundation/search/searchPattern'

interface PlaygroundNavEntry {
  label: string
  to: string
  /**
   * A complete class, written out as a literal: Tailwind finds classes by scanning the source
   * text, so a name pieced together at run time would get no styles.
   */
  icon: string
}

interface PlaygroundNavSection {
  label: string
  entries: PlaygroundNavEntry[]
}

/**
 * An empty name stands for the index, so `Drawers` leads to `/playground`, with no slash at its
 * end. Any other name is appended as it is and must already have the form that `benchPathOf`
 * derives from the file: `dot-matrix` for `DotMatrixPage.vue`. The label is free to differ, as
 * `Fancy slider` does from `slider`.
 */
const entry = (label: string, name: string, icon: string): PlaygroundNavEntry => ({
  label,
  to: name ? `/playground/${name}` : '/playground',
  icon,
})

/**
 * The order counts, since both the flat list and the filter keep it.
 */
const PLAYGROUND_NAV_SECTIONS: PlaygroundNavSection[] = [
  {
    label: 'Composer',
    entries: [
      entry('Composer', 'composer', 'icon-[solar--pen-new-square-linear]'),
      entry('Composer queue', 'composer-queue', 'icon-[solar--clock-circle-linear]'),
      entry('Composer footer', 'composer-footer', 'icon-[solar--smartphone-linear]'),
      entry('Composer notice', 'composer-notice', 'icon-[solar--danger-triangle-linear]'),
      entry('Chat input', 'chat-input', 'icon-[solar--chat-square-code-linear]'),
      entry('Plain chat input', 'plain-chat-input', 'icon-[solar--text-square-linear]'),
      entry('New chat info', 'new-chat-info', 'icon-[solar--stars-linear]'),
    ],
  },
  {
    label: 'Models',
    entries: [
      entry('Model selector', 'model-selector', 'icon-[solar--cpu-linear]'),
      entry('Model specs', 'model-specs', 'icon-[solar--chart-square-linear]'),
      entry('Reasoning', 'reasoning', 'icon-[solar--lightbulb-bolt-linear]'),
      entry('Research setup', 'research-setup', 'icon-[solar--magnifer-zoom-in-linear]'),
    ],
  },
  {
    label: 'Components',
    entries: [
      entry('Drawers', '', 'icon-[solar--sidebar-minimalistic-linear]'),
      entry('Drawer gesture', 'drawer-gesture', 'icon-[solar--smartphone-linear]'),
      entry('Fancy slider', 'slider', 'icon-[solar--tuning-2-linear]'),
      entry('Focusable image', 'focusable-image', 'icon-[solar--gallery-linear]'),
      entry('Coach marks', 'coach-mark', 'icon-[solar--magic-stick-3-linear]'),
      entry('Onboarding journey', 'onboarding', 'icon-[solar--map-point-wave-linear]'),
      entry('Toasts', 'toasts', 'icon-[solar--bell-linear]'),
      entry('Dot matrix loaders', 'dot-matrix', 'icon-[solar--widget-linear]'),
      entry('Logo loaders', 'logo-loader', 'icon-[solar--black-hole-linear]'),
      entry('Jellyfish', 'jellyfish', 'icon-[solar--ghost-linear]'),
      entry('Jelly loaders', 'jelly-loader', 'icon-[solar--refresh-circle-linear]'),
      entry('Jelly avatars', 'jelly-avatars', 'icon-[solar--smile-circle-linear]'),
      entry('Brain faces', 'brain-face', 'icon-[solar--sticker-smile-circle-linear]'),
      entry('Brain dialog', 'brain-dialog', 'icon-[solar--brain-linear]'),
      entry('Brain graph', 'brain-graph', 'icon-[solar--structure-linear]'),
      entry('Assistant header', 'assistant-header', 'icon-[solar--user-speak-linear]'),
      entry('Virtual transcript', 'virtual-transcript', 'icon-[solar--chat-line-linear]'),
      entry('Content parts', 'content-parts', 'icon-[solar--soundwave-linear]'),
      entry('Reasoning stack', 'reasoning-stack', 'icon-[solar--list-linear]'),
      entry('Context compaction', 'context-compaction', 'icon-[solar--layers-linear]'),
      entry('Compaction events', 'compaction-events', 'icon-[solar--history-linear]'),
      entry('Markdown stream', 'markdown-stream', 'icon-[solar--code-file-linear]'),
      entry('Streaming feel', 'stream-feel', 'icon-[solar--waterdrops-linear]'),
      entry('Message skeleton', 'message-skeleton', 'icon-[solar--slider-vertical-linear]'),
      entry('Message sending', 'message-sending', 'icon-[solar--plain-linear]'),
    ],
  },
  {
    label: 'Surfaces',
    entries: [
      entry('Laboratory dialog', 'lab-dialog', 'icon-[solar--test-tube-linear]'),
      entry('Shared header', 'shared-header', 'icon-[solar--share-linear]'),
      entry('Handoff status', 'handoff-status', 'icon-[solar--login-2-linear]'),
    ],
  },
  {
    label: 'Landing',
    entries: [
      entry('Hero chat demo', 'hero-demo', 'icon-[solar--monitor-smartphone-linear]'),
      entry('Hero demo — the dial', 'hero-demo-lab', 'icon-[solar--tuning-2-linear]'),
    ],
  },
]

/**
 * Flattened once, when the module loads. The entries are the same objects as in the sections, not
 * copies.
 */
export const PLAYGROUND_NAV_ENTRIES = PLAYGROUND_NAV_SECTIONS.flatMap(({ entries }) => entries)

/** Only labels are searched; sections without a match go. */
export function filterPlaygroundPages(filter: string): PlaygroundNavSection[] {
  const isFound = createTextSearch(filter)
  // The section's own label is carried along but not tested. For `jelly`, Components shrinks to
  // three entries while the other sections end up with empty lists, which the last filter removes.
  return PLAYGROUND_NAV_SECTIONS.map(({ label, entries }) => ({
    label,
    entries: entries.filter((page) => isFound(page.label)),
  })).filter(({ entries }) => entries.length > 0)
}
