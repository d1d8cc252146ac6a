import { autoModelMessageKey, isAutoModel } from '@api/automaticModels'
import type { ModelEntry } from '@api/records'
import { hasText, translate } from '@/foundation/i18n/i18n'

type NamedModel = Pick<ModelEntry, 'id' | 'displayName' | 'description'>

/** How models and their tags are called in the current language. */
export function useModelDisplay() {
  return { modelDisplayName, modelDescription, modelTagName }
}

function modelDisplayName(model: NamedModel | null | undefined): string {
  if (!model) return '-'
  return isAutoModel(model.id)
    ? translate(autoModelMessageKey(model.id, 'display-name'))
    : model.displayName || '-'
}

function modelDescription(model: NamedModel | null | undefined): string {
  if (!model) return ''
  return isAutoModel(model.id)
    ? translate(autoModelMessageKey(model.id, 'description'))
    : model.description || ''
}

function modelTagName(tag: string | null | undefined): string {
  if (!tag) return ''
  const key = `model-tags.${tag.toLowerCase().replace(/\s+/g, '-')}`
  return hasText(key) ? translate(key) : tag
}
