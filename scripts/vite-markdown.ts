import MarkdownIt from 'markdown-it'
import type { Plugin } from 'vite'

/** An imported `.md` file exports its `text` and its `html`: readers of a help article download no parser. */
export function markdownModules(): Plugin {
  const parser = new MarkdownIt()
  return {
    name: 'zorvan:markdown',
    transform: {
      filter: { id: /\.md$/ },
      handler(text) {
        // Code and tables scroll sideways; inside a drawer that must not start a swipe.
        const html = parser.render(text).replace(/<(pre|table)\b/g, '<$1 data-drawer-no-drag')
        return { code: `export default ${JSON.stringify({ text, html })}`, map: null, moduleType: 'js' }
      },
    },
  }
}
