import { AUTO_MODELS, autoModelMessageKey, isAutoModel } from '../api/automaticModels'
import type { Workspace } from '../api/records'
import { appText } from './appTexts'
import { ServiceError } from './route'
import { catalogue } from './seeds/sampleModels'

/** Listed but never accessible, to demonstrate the rejection. */
const CLOSED = 'hazel-deep'

/** Answers of the laboratory name the experiment, and a Council its preset: `council:<preset>`. */
const LABORATORY = new Set(['council', 'agentic-research'])

export const accessibleModels = ({ whiteList }: Workspace) =>
  catalogue.filter(({ id, name }) => name !== CLOSED && (whiteList.length === 0 || whiteList.includes(id)))

/** The automatic choices are open to everybody, whatever a workspace allows. */
export function requireModel(workspace: Workspace, name: string) {
  if (isAutoModel(name)) return
  const model = catalogue.find((entry) => entry.name === name)
  if (!model) throw new ServiceError(422, 'MODEL_NOT_FOUND')
  if (model.outage) throw new ServiceError(422, 'MODEL_TEMPORARILY_UNAVAILABLE')
  if (!accessibleModels(workspace).includes(model)) throw new ServiceError(422, 'MODEL_NOT_ACCESSIBLE')
}

/** A model as people know it. The automatic choices and the laboratory have a name in each language. */
export function modelTitle(name: string, locale: string): string {
  const automatic = AUTO_MODELS.find((entry) => entry.name === name)
  const [experiment, preset] = name.split(':')
  const title = automatic
    ? appText(autoModelMessageKey(automatic.id, 'display-name'), locale)
    : LABORATORY.has(experiment!) && appText(experiment!, locale)
  const setting = preset && appText(`page.council.presets.${preset}.name`, locale)
  if (title) return setting ? `${title} · ${setting}` : title
  return catalogue.find((entry) => entry.name === name)?.displayName ?? name
}
