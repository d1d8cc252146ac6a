import type { Workspace } from '../api/records'
import { ServiceError } from './route'
import { catalogue } from './seeds/sampleModels'

const AUTOMATIC: Record<string, string> = {
  AUTO: 'Auto Balanced',
  AUTO_ECO: 'Auto Eco',
  AUTO_PREMIUM: 'Auto Premium',
}
/** In the catalogue, yet open to nobody here, so that the refusal can be seen. */
const CLOSED = 'hazel-deep'

export const accessibleModels = ({ whiteList }: Workspace) =>
  catalogue.filter(({ id, name }) => name !== CLOSED && (whiteList.length === 0 || whiteList.includes(id)))

/** The automatic choices are open to everybody, whatever a workspace allows. */
export function requireModel(workspace: Workspace, name: string) {
  if (Object.hasOwn(AUTOMATIC, name)) return
  const model = catalogue.find((entry) => entry.name === name)
  if (!model) throw new ServiceError(422, 'MODEL_NOT_FOUND')
  if (model.outage) throw new ServiceError(422, 'MODEL_TEMPORARILY_UNAVAILABLE')
  if (!accessibleModels(workspace).includes(model)) throw new ServiceError(422, 'MODEL_NOT_ACCESSIBLE')
}

export const modelTitle = (name: string) =>
  AUTOMATIC[name] ?? catalogue.find((entry) => entry.name === name)?.displayName ?? name
