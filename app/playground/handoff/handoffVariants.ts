/**
 * Describes rival looks for a handoff status row as plain data: remarks on each design, plus the
 * classes and sizes that draw it. A row is in one of three states, and a design covers them all
 * with one set of classes, one ring and one icon class. The designs share a box style and a ring
 * size where they agree and spell out the rest themselves.
 */
export type HandoffStatusState = 'busy' | 'done' | 'error'

/**
 * The optional flags have the type `true`, not `boolean`: a design either sets one or leaves it
 * out.
 */
export interface HandoffStatusVariant {
  label: string
  icon: string
  blurb: string
  cost: string
  /**
   * Free text, not a number: it may carry a remark, as in `22 — won robustness and
   * implementation`, so it cannot be sorted or compared as it stands. The first and last designs
   * have none.
   */
  score?: string
  shipped?: true
  /** The classes of the row's three parts. */
  look: { box: string; indicator: string; message: string }
  /**
   * In pixels. The dots grow with the ring: 2.75 at 20, 3.5 at 24, 4 at 28. A ring without a tile
   * has to fit the height of `look.indicator`, as 24 does in `h-6` and 28 in `h-7`.
   */
  ring: { size: number; dotSize: number }
  /**
   * May hold motion as well as size: the icon of `Axis beacon` enters from 75% scale and zero
   * opacity within 300 ms.
   */
  iconClass: string
  hasTile?: true
  isDuotone?: true
  /** Neither hides the indicator from screen readers nor announces the message. */
  lacksSemantics?: true
}

/**
 * Only border, corners and fill. Gap, padding and direction are added by each design, because two
 * Tailwind classes for the same property are not settled by their order in the string.
 */
const BOX = 'rounded-md border border-line bg-hover/40'
const RING = { size: 24, dotSize: 3.5 }

/**
 * The texts compare the designs with each other, as in `Tallest of the six`, so adding or removing
 * one means rereading them all.
 */
export const HANDOFF_STATUS_VARIANTS: HandoffStatusVariant[] = [
  {
    label: 'Previous',
    icon: 'icon-[solar--align-left-linear]',
    blurb: 'Full-bleed box, tinted tile, message reads from the start. The design Axis beacon replaced.',
    cost: 'The box spans the card while its content never does, and no height floor — a message swap shoves the buttons.',
    look: { box: `${BOX} gap-3 p-3 text-start`, indicator: 'size-9 rounded-sm', message: 'leading-snug' },
    ring: { size: 20, dotSize: 2.75 },
    iconClass: 'size-5',
    hasTile: true,
    lacksSemantics: true,
  },
  {
    label: 'Measured inset',
    icon: 'icon-[solar--align-horizontal-center-linear]',
    score: '22 — won robustness and implementation',
    blurb:
      'One fixed 20rem measure centred as a block; the message keeps reading from the start. Width is a constant, never a function of the string.',
    cost: 'At 375px the cap is inert — the phone gains the bigger ring and the height floor, but no centring at all.',
    look: {
      box: `${BOX} mx-auto min-h-17 max-w-80 gap-3 p-3 text-start`,
      indicator: 'size-9 rounded-sm transition-colors duration-300',
      message: 'text-pretty leading-relaxed',
    },
    ring: RING,
    iconClass: 'size-5',
    hasTile: true,
  },
  {
    label: 'Medallion column',
    icon: 'icon-[solar--sort-vertical-linear]',
    score: '20',
    blurb:
      'Box stays, contents stack: a 40px tile on the box centre line, message beneath. The card anatomy, one size down.',
    cost: 'Tallest of the six at ~128px, and a bordered box inside a bordered card still reads as a card in a card.',
    look: {
      box: `${BOX} flex-col gap-2.5 p-4`,
      indicator: 'size-10 rounded-md transition-colors duration-300',
      message: 'min-h-11.5 max-w-96 content-center text-balance',
    },
    ring: RING,
    iconClass: 'size-6',
    hasTile: true,
  },
  {
    label: 'Signal stack',
    icon: 'icon-[solar--waterdrops-linear]',
    score: '21.5',
    blurb:
      'Border dropped, tile dropped, ring promoted to 28px on open ground over a borderless muted panel.',
    cost: 'The done tone is weakest here: a big duotone check under a card that already announces success is a third voice agreeing.',
    look: {
      box: 'flex-col gap-2.5 rounded-md bg-hover/60 px-4 py-5',
      indicator: 'h-7',
      message: 'min-h-10 max-w-96 text-balance',
    },
    ring: { size: 28, dotSize: 4 },
    iconClass: 'size-7',
    isDuotone: true,
  },
  {
    label: 'Axis beacon',
    icon: 'icon-[solar--star-fall-minimalistic-linear]',
    score: '18.5 — won composition outright',
    shipped: true,
    blurb:
      'No box at all. The loader stands alone on the card centre axis with the message as a caption under it.',
    cost: 'Quietest of the six. When the status is the only thing explaining a wait, nothing frames it.',
    look: {
      box: 'flex-col gap-2',
      indicator: 'h-6',
      message: 'min-h-10 max-w-80 text-balance font-medium leading-relaxed',
    },
    ring: RING,
    iconClass: 'size-5 transition duration-300 still:transition-none starting:scale-75 starting:opacity-0',
  },
  {
    label: 'Centre in box (the trap)',
    icon: 'icon-[solar--text-square-linear]',
    blurb: 'The literal reading: same box, same row, glyph and message centred together.',
    cost: 'A no-op at 375px, and where it does bite the tile moves with the message — the loader slides sideways mid-wait.',
    look: { box: `${BOX} justify-center gap-3 p-3`, indicator: 'size-9 rounded-sm', message: 'text-balance' },
    ring: RING,
    iconClass: 'size-5',
    hasTile: true,
  },
]
