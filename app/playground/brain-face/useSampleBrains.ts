import { reactive } from 'vue'
import { useTimers } from '../frame/useTimers'

export interface SampleBrain {
  id: string
  name: string
  isMorphing: boolean
}

const NAMES = [
  'Type',
  'Physics 101',
  'Roadmap Q3',
  'Standup notes',
  'Design crit',
  'Master thesis',
  'Recipes',
  'Trip to Kyoto',
]
/** The id changes while the avatar is blurred. */
const SWAP_MS = 150
const MORPH_MS = 320

export function useSampleBrains() {
  const samples = reactive<SampleBrain[]>(
    NAMES.map((name, index) => ({
      id: `brain-${index}-${name.toLowerCase().replace(/\s+/g, '-')}`,
      name,
      isMorphing: false,
    })),
  )
  const timers = useTimers()

  function reroll(sample: SampleBrain) {
    if (sample.isMorphing) return
    sample.isMorphing = true
    timers.after(SWAP_MS, () => {
      sample.id = String(Math.floor(Math.random() * 1e9))
    })
    timers.after(MORPH_MS, () => {
      sample.isMorphing = false
    })
  }

  /** `reference` stands in wherever one Brain is shown. */
  return { samples, reference: samples[0]!, reroll }
}
