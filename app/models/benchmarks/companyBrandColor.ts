import './brandColors.css'

const COMPANY_BRANDS = new Map([
  ['Anthropic', 'anthropic'],
  ['OpenAI', 'openai'],
  ['Google', 'google'],
  ['Meta', 'meta'],
  ['DeepSeek', 'deepseek'],
  ['Qwen', 'qwen'],
  ['xAI', 'xai'],
  ['Perplexity', 'perplexity'],
  ['Moonshot AI', 'moonshot'],
  ['Mistral', 'mistral'],
  ['Zorvan', 'zorvan'],
  // The makers of the local service's sample models.
  ['Halden Labs', 'halden'],
  ['Ostrava AI', 'ostrava'],
  ['Lumen Works', 'lumen'],
  ['Brio', 'brio'],
  ['Fathom', 'fathom'],
  ['Tessera', 'tessera'],
  ['Norvik', 'norvik'],
  ['Quillon', 'quillon'],
  ['Cairn', 'cairn'],
  ['Mistwood Labs', 'mistwood'],
])

export function companyBrandColor(company: string): string {
  return `var(--brand-${COMPANY_BRANDS.get(company) ?? 'fallback'})`
}
