import type { Plugin } from 'vite'

const QUESTION = 'context.layersWithOutsidePointerEventsDisabled.has(layer)'
const ANSWER = '[...context.layersWithOutsidePointerEventsDisabled].includes(layer)'

/**
 * Reka UI asks a reactive set of the whole page about each open layer. Vue keeps the elements that a computed value
 * has asked about, so every menu and dialog that was ever open would stay in memory. Reading the whole set keeps none.
 */
export function releasedLayers(): Plugin {
  let isReplaced = false
  return {
    name: 'zorvan:released-layers',
    apply: 'build',
    transform: {
      filter: { id: /\/DismissableLayer\/DismissableLayer\.js$/ },
      handler(code) {
        isReplaced = code.includes(QUESTION)
        return { code: code.replace(QUESTION, ANSWER), map: null }
      },
    },
    buildEnd(error) {
      if (!error && !isReplaced)
        this.error(`Reka UI no longer has "${QUESTION}": does it still keep closed menus?`)
    },
  }
}
