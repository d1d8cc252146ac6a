/** Keyed by id; the colours are those of `colors.css`. */
const AUTO_MODEL_ICONS = new Map([
  ['auto-balanced', 'icon-[solar--stars-minimalistic-bold-duotone]'],
  ['auto-eco', 'icon-[solar--leaf-bold-duotone]'],
  ['auto-premium', 'icon-[solar--crown-star-bold-duotone]'],
])

export function getAutoModelMeta(id: string | null | undefined) {
  const icon = id && AUTO_MODEL_ICONS.get(id)
  return icon ? { icon, from: `var(--${id}-from)`, to: `var(--${id}-to)` } : undefined
}
