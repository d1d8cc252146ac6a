import { translate } from '@/foundation/i18n/i18n'
import { useModelDisplay } from '@/server-state/models/useModelDisplay'
import { useFindModelByName } from './useFindModelByName'

/** Who has written an answer, by the name that the answer carries. */
export function useAnswererName() {
  const { findModelByName } = useFindModelByName()
  const { modelDisplayName } = useModelDisplay()

  function answererName(modelName: string | null | undefined) {
    const model = findModelByName(modelName)
    if (model) return modelDisplayName(model)
    // The laboratory's answers name the experiment and its setting in the place of a model.
    const experiment = ['council', 'agentic-research'].find((name) => modelName?.split(':')[0] === name)
    return experiment ? translate(experiment) : modelName || translate('assistant')
  }
  return { answererName }
}
