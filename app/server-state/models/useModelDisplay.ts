import { autoModelMessageKey, isAutoModel } from '@api/automaticModels'
import type { ModelEntry } from '@api/records'
import { hasText, localeCode, translate } from '@/foundation/i18n/i18n'
import { MODEL_TEXTS } from './modelTexts'

type NamedModel = Pick<ModelEntry, 'id' | 'name' | 'displayName' | 'description'>

/** Localised names of models and their tags. */
export function useModelDisplay() {
  return { modelDisplayName, modelDescription, modelTagName }
}

function modelDisplayName(model: NamedModel | null | undefined): string {
  if (!model) return '-'
  if (isAutoModel(model.id)) return translate(autoModelMessageKey(model.id, 'display-name'))
  return localTexts()?.[model.name]?.displayName || model.displayName || model.name
}

function modelDescription(model: NamedModel | null | undefined): string {
  if (!model) return ''
  if (isAutoModel(model.id)) return translate(autoModelMessageKey(model.id, 'description'))
  const texts = localTexts()
  return (texts ? texts[model.name]?.description : model.description) || ''
}

const localTexts = () => MODEL_TEXTS[localeCode.value]

function modelTagName(tag: string | null | undefined): string {
  if (!tag) return ''
  const key = `model-tags.${tag.toLowerCase().replace(/\s+/g, '-')}`
  return hasText(key) ? translate(key) : tag
}
