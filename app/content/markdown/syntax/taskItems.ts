import type MarkdownIt from 'markdown-it'
import { plainText } from './plainText'

/** List items that begin with `[ ]` or `[x]` get a `task` token in place of the brackets. */
export function taskItems(parser: MarkdownIt) {
  parser.core.ruler.after('inline', 'task-items', ({ tokens, Token }) => {
    tokens.forEach((token, index) => {
      const first = token.children?.[0]
      const match = first?.type === 'text' ? /^\[([ xX])\]\s/.exec(first.content) : null
      if (!first || !match || tokens[index - 2]?.type !== 'list_item_open') return
      const task = new Token('task', 'input', 0)
      task.attrs = [
        ['type', 'checkbox'],
        ['disabled', ''],
        ...(match[1] === ' ' ? [] : [['checked', ''] as [string, string]]),
      ]
      tokens[index - 2]!.attrJoin('class', 'task-item')
      first.content = first.content.slice(match[0].length)
      task.attrSet('aria-label', plainText(token.children!))
      token.children!.unshift(task)
    })
  })
}
