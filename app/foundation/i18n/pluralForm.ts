const CATEGORIES: Intl.LDMLPluralRule[] = ['zero', 'one', 'two', 'few', 'many', 'other']

/** Selects from `one | other`, `zero | one | other`, or all six categories in the order above. */
export function pluralForm(locale: string) {
  const rules = new Intl.PluralRules(locale)
  return (count: number, formCount: number): number => {
    const category = rules.select(count)
    if (formCount === CATEGORIES.length) return CATEGORIES.indexOf(category)
    // In Persian, 0 has the category "one", but the form for one may spell out the number.
    if (count === 0) return formCount === 3 ? 0 : formCount - 1
    return formCount - (category === 'one' ? 2 : 1)
  }
}
