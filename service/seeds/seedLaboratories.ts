import type { StreamPart } from '../../api/content'
import { deliberate, type LaboratoryScript, research } from '../answers/laboratoryScripts'
import { toStoredAnswer } from '../answers/storedAnswer'
import { titleFrom } from '../conversations'
import { openLaboratory } from '../laboratory'
import type { Store } from '../store'
import { COUNCIL_PRESETS } from './sampleLaboratories'
import { addMessages, type SampleMessage } from './seedConversations'

const COUNCILS = [
  { prompt: 'خبرنامه را هفتگی بفرستیم یا ماهانه؟', preset: 'balanced-discussion', days: 0.2 },
  { prompt: 'Should we rewrite the billing service?', preset: 'engineering-design-review', days: 1.1 },
  { prompt: 'قیمت اشتراک را امسال بالا ببریم؟', preset: 'critical-debate', days: 12, pinned: true },
  { prompt: 'Hire a designer or an engineer first?', preset: 'decision-accelerator', days: 45 },
]

const RESEARCHES = [
  { prompt: 'هفتهٔ کاری چهارروزه در تیم‌های کوچک', depth: 2, breadth: 3, days: 0.3 },
  { prompt: 'How do paid newsletters keep their readers?', depth: 3, breadth: 2, days: 5 },
  { prompt: 'باغچهٔ پشت‌بام در شهرهای کم‌آب', depth: 1, breadth: 2, days: 38 },
]

/** Sets up both labs for one person, with a few finished runs in each. */
export async function seedLaboratories(store: Store, ownerId: string) {
  const council = { ownerId, workspaceId: null, parentId: openLaboratory(store, ownerId, 'council') }
  for (const { prompt, preset, ...place } of COUNCILS) {
    const { requiredModels } = COUNCIL_PRESETS.find(({ key }) => key === preset)!
    const turn = await playTurn(prompt, deliberate(prompt, requiredModels, { webSearch: false, files: [] }))
    addMessages(store, titleFrom(prompt), turn, { ...council, ...place, modelName: `council:${preset}` })
  }

  const lab = { ownerId, workspaceId: null, parentId: openLaboratory(store, ownerId, 'research') }
  for (const { days, ...run } of RESEARCHES) {
    const models = { researchModel: 'birch-2.5', synthesisModel: 'alder-4' }
    const turn = await playTurn(run.prompt, research({ ...run, ...models }, { webSearch: true, files: [] }))
    addMessages(store, titleFrom(run.prompt), turn, { ...lab, days, modelName: 'agentic-research' })
  }
}

/** Runs a script without its pauses. */
async function playTurn(prompt: string, script: LaboratoryScript): Promise<SampleMessage[]> {
  const buffer: StreamPart[] = []
  for await (const part of script({ wait: async () => {} })) {
    buffer.push({ ...part, seq: buffer.length })
  }
  const { content, contentParts } = toStoredAnswer(buffer)
  return [
    { role: 'USER', content: prompt },
    { role: 'ASSISTANT', content, work: contentParts.filter(({ type }) => type !== 'text') },
  ]
}
