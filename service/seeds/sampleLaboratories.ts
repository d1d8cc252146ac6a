/*
 * Holds sample council presets and research limits as constants built when the module loads. A
 * small builder turns the texts and model names of a preset into a full record, so the fields
 * about availability can't disagree. Model names are plain strings here, and nothing checks them
 * against the catalogue.
 */
import type { CouncilPreset, ResearchConfig } from '../../api/records'

/**
 * The optional last argument names one model that is out, and it alone decides three fields. With
 * 'ginkgo-3-heavy' the preset gets isAvailable false, one reason code and that name in
 * unavailableModels; without it, true and two empty lists.
 */
const preset = (
  key: string,
  name: string,
  description: string,
  requiredModels: string[],
  unavailable?: string,
): CouncilPreset => ({
  key,
  name,
  description,
  isAvailable: !unavailable,
  unavailableReasons: unavailable ? ['MODEL_TEMPORARILY_UNAVAILABLE'] : [],
  requiredModels,
  unavailableModels: unavailable ? [unavailable] : [],
})

export const COUNCIL_PRESETS = [
  preset('quick-perspectives', 'Quick perspectives', 'Three fast models, three short views.', [
    'alder-4-mini',
    'birch-2.5-flash',
    'cedar-lite',
  ]),
  preset('balanced-discussion', 'Balanced discussion', 'Different makers weigh the same question.', [
    'alder-4',
    'birch-2.5',
    'ivy-k2',
  ]),
  preset('critical-debate', 'Critical debate', 'Each looks for the weak spot in the others.', [
    'birch-2.5',
    'elm/reasoner',
    'ginkgo-3',
  ]),
  preset(
    'deep-analysis',
    'Deep analysis',
    'Slow models for questions with many layers.',
    ['cedar-pro', 'ginkgo-3-heavy', 'alder-4'],
    'ginkgo-3-heavy',
  ),
  preset('problem-solver', 'Problem solver', 'From the symptom to the cause to the repair.', [
    'elm/reasoner',
    'alder-4',
    'fir-max',
  ]),
  preset('decision-accelerator', 'Decision accelerator', 'Options, costs and one recommendation.', [
    'alder-4',
    'cedar-pro',
    'birch-2.5',
  ]),
  preset('execution-playbook', 'Execution playbook', 'A plan with steps, people and dates.', [
    'birch-2.5',
    'ivy-k2',
    'fir-max',
  ]),
  preset('writing-polish-room', 'Writing polish room', 'Three editors and one text.', [
    'alder-4',
    'juniper-omni',
    'elm-chat',
  ]),
  preset('stakeholder-alignment', 'Stakeholder alignment', 'The same plan through different eyes.', [
    'birch-2.5',
    'ginkgo-3',
    'alder-4',
  ]),
  preset('engineering-design-review', 'Engineering design review', 'Design, risks and tests of a system.', [
    'fir-coder',
    'alder-4',
    'elm/reasoner',
  ]),
  preset(
    'research-evidence-triangulation',
    'Research evidence triangulation',
    'What several sources agree on.',
    ['hazel-sonar', 'cedar-pro', 'fir-max'],
  ),
]

/**
 * Required makes the compiler reject a missing field, even one that ResearchConfig leaves
 * optional. The defaults of 2 and 3 stay within the maximums of 4 and 5.
 */
export const RESEARCH_CONFIG: Required<ResearchConfig> = {
  availableModels: ['alder-4', 'birch-2.5', 'cedar-pro', 'elm/reasoner', 'fir-max', 'ivy-k2'].map(
    (modelName) => ({ modelName }),
  ),
  maxDepth: 4,
  maxBreadth: 5,
  defaultDepth: 2,
  defaultBreadth: 3,
}
