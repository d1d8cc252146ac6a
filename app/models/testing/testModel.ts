/*
 * Builds a model entry whose options are JSON text, as parseModelSpecs expects them, so tests can
 * state a status or a metric in short form.
 */
import type { ModelEntry } from '@api/records'
import type { ModelMetric } from '../specs/modelSpecs'

interface TestModel {
  company?: string
  /** A bare number is a metric in points. */
  metrics?: Record<string, number | Partial<ModelMetric>>
  status?: string
  reasons?: boolean
}

/** A catalogue record for tests. */
export function testModel(
  name: string,
  { company, metrics = {}, status, reasons }: TestModel = {},
): ModelEntry {
  // All three options are present even when the test names none of them. An undefined status is
  // left out by JSON.stringify and reads as no lifecycle.
  const settings = {
    'lifecycle.config': { status },
    'reasoning.config': { efforts: reasons ? ['low'] : [] },
    'evaluation.artificial-analysis': {
      metrics: Object.entries(metrics).map(([key, metric]) =>
        typeof metric === 'number' ? { key, value: metric, unit: 'points' } : { key, ...metric },
      ),
    },
  }
  const options = Object.entries(settings).map(([option, value]) => ({
    id: option,
    name: option,
    value: JSON.stringify(value),
    createdAt: '',
    updatedAt: '',
  }))
  return { id: `id-${name}`, name, displayName: name, description: '', company, options }
}
