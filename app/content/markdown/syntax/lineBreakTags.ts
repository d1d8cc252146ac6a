import type MarkdownIt from 'markdown-it'

/** `<br>` breaks the line, since a table cell has no other way to; every other tag stays text. */
export function lineBreakTags(parser: MarkdownIt) {
  parser.inline.ruler.before('autolink', 'line-break-tag', (state, silent) => {
    const tag = /^<br\s*\/?>/i.exec(state.src.slice(state.pos, state.pos + 12))
    if (!tag) return false
    if (!silent) state.push('hardbreak', 'br', 0)
    state.pos += tag[0].length
    return true
  })
}
