import type { Plugin } from 'postcss'

const SWITCHED_ON = ':where(.🥔)'

/** Repeats every `prefers-reduced-motion: reduce` block for the person's own switch, a class on the root. */
export const reducedMotionSwitch: Plugin = {
  postcssPlugin: 'reduced-motion-switch',
  Once(root, { Rule }) {
    root.walkAtRules('media', (media) => {
      if (!/^\(prefers-reduced-motion: ?reduce\)$/.test(media.params)) return
      const copy = media.clone()
      if (media.parent?.type === 'rule') {
        media.after(new Rule({ selector: `${SWITCHED_ON} &` }).append(copy.nodes ?? []))
        return
      }
      copy.each((node) => {
        if (node.type !== 'rule') return
        node.selectors = node.selectors.map((selector) =>
          selector.startsWith(':root')
            ? selector.replace(':root', `:root${SWITCHED_ON}`)
            : `${SWITCHED_ON} ${selector}`,
        )
      })
      media.after(copy.nodes ?? [])
    })
  },
}
