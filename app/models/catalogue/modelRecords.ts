import { AUTO_MODELS, type AutoModel, isAutoModel } from '@api/automaticModels'
import type { AttachmentConstraints, ModelEntry } from '@api/records'

/** Group of models without a company. */
export const OTHER_COMPANY = 'Other'

const COMPANY_ICONS = new Map([
  ['Anthropic', 'Anthropic'],
  ['OpenAI', 'OpenAI'],
  ['Google', 'Google'],
  ['Meta', 'Meta'],
  ['DeepSeek', 'Deepseek'],
  ['Qwen', 'Qwen'],
  ['xAI', 'Grok'],
  ['Perplexity', 'Perplexity'],
  ['Moonshot AI', 'Moonshot'],
  // The makers of the local service's sample models.
  ['Halden Labs', 'Halden'],
  ['Ostrava AI', 'Ostrava'],
  ['Lumen Works', 'Lumen'],
  ['Brio', 'Brio'],
  ['Fathom', 'Fathom'],
  ['Tessera', 'Tessera'],
  ['Norvik', 'Norvik'],
  ['Quillon', 'Quillon'],
  ['Cairn', 'Cairn'],
  ['Mistwood Labs', 'Mistwood'],
])

const TAG_ICONS = new Map([
  ['Fast', 'icon-[solar--bolt-linear]'],
  ['Vision', 'icon-[solar--eye-linear]'],
  ['Search', 'icon-[solar--global-linear]'],
  ['Reasoning', 'icon-[solar--infinity-linear]'],
  ['Effort Control', 'icon-[solar--tuning-2-linear]'],
  ['Experimental', 'icon-[solar--dna-linear]'],
  ['New', 'icon-[solar--fire-minimalistic-outline]'],
  ['Premium', 'icon-[solar--crown-linear]'],
  ['Attachments', 'icon-[solar--paperclip-linear]'],
  ['Image Generation', 'icon-[solar--gallery-add-linear]'],
])

/** The base name of the company's logo in `/models/`. */
export function getModelCompanyIcon(company: string | null | undefined): string {
  return COMPANY_ICONS.get(company ?? '') ?? 'Default'
}

export function companyLogo(company: string | null | undefined): string {
  return `/models/${getModelCompanyIcon(company)}.svg`
}

/** A model without a company is shown as our own. */
export function modelCompany({ company }: Pick<ModelEntry, 'company'>): string {
  return company || 'Zorvan'
}

export const companyKey = ({ company }: Pick<ModelEntry, 'company'>) => company || OTHER_COMPANY

export function getModelTagIcon(tag: string): string | undefined {
  return TAG_ICONS.get(tag)
}

/** Why a model is out of order; undefined for one that works. */
export function modelOutage(model: Partial<ModelEntry> | null | undefined): string | undefined {
  const reason = model?.outage?.reason
  return reason?.trim() ? reason : undefined
}

/** By the workspace's list of models. An empty list allows all, and automatic models are always allowed. */
export function isModelAllowed(
  { id }: Pick<ModelEntry, 'id'>,
  allowedIds?: readonly string[] | null,
): boolean {
  return !allowedIds?.length || allowedIds.includes(id) || isAutoModel(id)
}

/** The exact name first, then the same name written another way; the automatic models before the others. */
export function findModelNamed(
  name: string | null | undefined,
  catalogue: readonly ModelEntry[],
): ModelEntry | AutoModel | null {
  if (!name) return null
  const models: readonly (ModelEntry | AutoModel)[] = [...AUTO_MODELS, ...catalogue]
  const folded = foldName(name)
  return (
    models.find((model) => model.name === name) ??
    models.find((model) => foldName(model.name) === folded) ??
    null
  )
}

export function groupModelsByCompany<Model extends Pick<ModelEntry, 'company'>>(
  models: readonly Model[],
): { company: string; models: Model[] }[] {
  const groups = new Map<string, Model[]>()
  for (const model of models) {
    const company = modelCompany(model)
    groups.set(company, [...(groups.get(company) ?? []), model])
  }
  return [...groups].map(([company, members]) => ({ company, models: members }))
}

/** A message takes at most ten files, whatever its model allows. */
export const effectiveMaxFiles = ({ maxFiles = 10 }: AttachmentConstraints) => Math.min(maxFiles, 10)

export function companySectionId(company: string): string {
  return `models-company-${company.toLowerCase().replace(/[^\p{L}\p{N}]+/gu, '-')}`
}

function foldName(name: string): string {
  return name.toLowerCase().replace(/[-_.\s]/g, '')
}
