import { useFindModelByName } from '@/models/catalogue/useFindModelByName'
import { useModelDisplay } from '@/server-state/models/useModelDisplay'

export interface LabModel {
  name: string
  label: string
  /** Undefined for a model that the catalogue doesn't know. */
  entry: { id: string; company?: string } | undefined
}

/** The labs name their models by text only; the catalogue adds display name and company. */
export function useLabModels() {
  const { findModelByName } = useFindModelByName()
  const { modelDisplayName } = useModelDisplay()

  function describeModel(name: string): LabModel {
    const entry = findModelByName(name) ?? undefined
    return { name, entry, label: entry ? modelDisplayName(entry) : name }
  }

  return { describeModel }
}
