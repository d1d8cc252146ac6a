import type { AttachmentConstraints, ModelEntry } from './records'

export type AutoModel = Pick<ModelEntry, 'id' | 'name' | 'displayName' | 'description' | 'company'> & {
  attachmentConstraints: AttachmentConstraints
}

const AUTO_MODEL_ATTACHMENTS: AttachmentConstraints = {
  allowedMimeTypes: ['application/pdf', 'image/*'],
  maxFiles: 3,
  maxFileSizeBytes: 20 * 1024 * 1024,
  requireSameMimeType: false,
}

const autoModel = (id: string, name: string, displayName: string, description: string): AutoModel => ({
  id,
  name,
  displayName,
  description,
  company: 'Zorvan',
  attachmentConstraints: AUTO_MODEL_ATTACHMENTS,
})

/** Automatic models. The first one is the default. */
export const AUTO_MODELS: readonly [AutoModel, ...AutoModel[]] = [
  autoModel('auto-balanced', 'AUTO', 'Auto Balanced', 'Balanced model cost and quality for your prompt'),
  autoModel('auto-eco', 'AUTO_ECO', 'Auto Eco', 'Cheapest best model for your prompt'),
  autoModel(
    'auto-premium',
    'AUTO_PREMIUM',
    'Auto Premium',
    'Best model for your prompt, highest quality but expensive',
  ),
]

/** Takes an id or a name. */
export function isAutoModel(value: string | null | undefined): boolean {
  return AUTO_MODELS.some(({ id, name }) => value === id || value === name)
}

export function autoModelMessageKey(id: string, field: 'display-name' | 'description'): string {
  return `auto-models.${id.replace(/^auto-/, '')}.${field}`
}
