import { translate } from '@/foundation/i18n/i18n'

/** The laboratory's answers name the experiment and its setting in the place of a model. */
export function translatedExperiment(modelName: string | null | undefined): string | undefined {
  const experiment = ['council', 'agentic-research'].find((name) => modelName?.split(':')[0] === name)
  return experiment && translate(experiment)
}
