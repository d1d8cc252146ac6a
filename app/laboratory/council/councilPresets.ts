import type { CouncilPreset } from '@api/records'

const COUNCIL_PRESET_ICONS = new Map([
  ['critical-debate', 'icon-[solar--fire-linear]'],
  ['deep-analysis', 'icon-[solar--magnifier-zoom-in-linear]'],
  ['problem-solver', 'icon-[solar--lightbulb-bolt-linear]'],
  ['quick-perspectives', 'icon-[solar--bolt-linear]'],
  ['balanced-discussion', 'icon-[solar--scale-linear]'],
  ['decision-accelerator', 'icon-[solar--map-arrow-right-linear]'],
  ['execution-playbook', 'icon-[solar--checklist-linear]'],
  ['writing-polish-room', 'icon-[solar--pen-new-square-linear]'],
  ['stakeholder-alignment', 'icon-[solar--users-group-two-rounded-linear]'],
  ['engineering-design-review', 'icon-[solar--code-square-linear]'],
  ['research-evidence-triangulation', 'icon-[solar--documents-linear]'],
])

export const councilPresetIcon = (key = '') =>
  COUNCIL_PRESET_ICONS.get(key) ?? 'icon-[solar--users-group-two-rounded-linear]'

export const availableFirst = (presets: readonly CouncilPreset[]) =>
  presets.toSorted((a, b) => Number(b.isAvailable) - Number(a.isAvailable))

/** A listed preset stays chosen even while it is unavailable, and an empty list changes nothing. */
export function resolvePresetKey(presets: readonly CouncilPreset[], remembered: string): string {
  if (presets.length === 0 || presets.some(({ key }) => key === remembered)) return remembered
  return presets.find(({ isAvailable }) => isAvailable)?.key ?? ''
}
