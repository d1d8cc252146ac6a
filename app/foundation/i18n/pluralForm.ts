const CATEGORIES: Intl.LDMLPluralRule[] = ['zero', 'one', 'two', 'few', 'many', 'other']

/** Picks among `one | other`, `zero | one | other`, or all six categories in the order above. */
export function pluralForm(locale: string) {
  const rules = new Intl.PluralRules(locale)
  return (count: number, formCount: number): number => {
    const category = rules.select(count)
    if (formCount === CATEGORIES.length) return CATEGORIES.indexOf(category)
    // Persian counts 0 as "one", but a text for one thing may spell the number out.
    if (count === 0) return formCount === 3 ? 0 : formCount - 1
    return formCount - (category === 'one' ? 2 : 1)
  }
}
