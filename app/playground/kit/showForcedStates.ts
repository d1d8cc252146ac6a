/**
 * Rewrites the page's loaded style rules so that a hover, active or focus-visible selector also
 * matches a data-show attribute naming that state.
 */
const FORCED_STATES = [':hover', ':active', ':focus-visible'] as const

/** Shows elements with `data-show="hover"` in their hover state, and so on. */
export function showForcedStates() {
  for (const sheet of document.styleSheets) force(sheet.cssRules)
}

function force(rules: CSSRuleList) {
  for (const rule of rules) {
    // A rewritten selector contains data-show, so a second call leaves it as it is.
    if (rule instanceof CSSStyleRule && !rule.selectorText.includes('data-show')) {
      for (const state of FORCED_STATES) {
        if (!rule.selectorText.includes(state)) continue
        rule.selectorText = rule.selectorText.replaceAll(
          state,
          `:is(${state}, [data-show~="${state.slice(1)}"])`,
        )
      }
    }
    if ('cssRules' in rule) force(rule.cssRules as CSSRuleList)
  }
}
