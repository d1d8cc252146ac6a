import type { CustomInstructions } from '@api/records'

/** The fields that the person has changed; the rest follows the stored record. */
export type InstructionEdits = Partial<CustomInstructions>

/** Edits that aren't stored yet. */
export function unsavedEdits(edits: InstructionEdits, stored: CustomInstructions): InstructionEdits {
  const differs = ([field, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(stored[field as keyof CustomInstructions])
  return Object.fromEntries(Object.entries(edits).filter(differs))
}

/** The same list when the text is blank or already in it, whatever its case. */
export function withTrait(traits: string[], text: string): string[] {
  const trait = text.trim()
  const isKnown = traits.some((other) => other.toLowerCase() === trait.toLowerCase())
  return trait && !isKnown ? [...traits, trait] : traits
}
