import { readFileSync } from 'node:fs'
import { AUTO_MODELS, autoModelMessageKey, isAutoModel } from '../api/automaticModels'
import type { Workspace } from '../api/records'
import { LOCALES } from './locales'
import { ServiceError } from './route'
import { catalogue } from './seeds/sampleModels'

/** Listed but never accessible, to demonstrate the rejection. */
const CLOSED = 'hazel-deep'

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

const textsIn = Object.fromEntries(
  LOCALES.map((locale) => [
    locale,
    JSON.parse(readFileSync(new URL(`../app/models/texts/${locale}.json`, import.meta.url), 'utf8')),
  ]),
)

/** The automatic choices have a name in each language. */
export function modelTitle(name: string, locale = 'en'): string {
  const automatic = AUTO_MODELS.find((entry) => entry.name === name)
  if (automatic) return textsIn[locale][autoModelMessageKey(automatic.id, 'display-name')]
  return catalogue.find((entry) => entry.name === name)?.displayName ?? name
}
