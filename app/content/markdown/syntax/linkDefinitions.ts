import type MarkdownIt from 'markdown-it'
import type { RuleBlock } from 'markdown-it/lib/parser_block.mjs'
import reference from 'markdown-it/lib/rules_block/reference.mjs'
import type StateCore from 'markdown-it/lib/rules_core/state_core.mjs'
import { linkTarget } from '../linkTarget'

type References = Record<string, { href: string; title: string }>

interface Definition {
  label: string
  href: string
}

/** A definition such as `[1]: https://…` that no link uses is shown as the line it is: often it names a source. */
export function linkDefinitions(parser: MarkdownIt) {
  parser.block.ruler.at('reference', definition)
  parser.core.ruler.before('inline', 'watch-definitions', watchLookups)
  parser.core.ruler.after('inline', 'unused-definitions', showUnused)
}

/** The parser's own rule leaves no token; this one leaves a `definition`. */
const definition: RuleBlock = (state, startLine, endLine, silent) => {
  const known: References | undefined = state.env.references
  state.env.references = undefined
  const isDefinition = reference(state, startLine, endLine, silent)
  const [found] = Object.entries<References[string]>(state.env.references ?? {})
  state.env.references = known
  if (!found) return isDefinition

  const [label, target] = found
  state.env.references ??= {}
  state.env.references[label] ??= target
  const token = state.push('definition', '', 0)
  token.map = [startLine, state.line]
  token.content = state.getLines(startLine, state.line, state.blkIndent, false).trim()
  token.meta = { label, href: target.href } satisfies Definition
  return true
}

function watchLookups({ env }: StateCore) {
  if (!env.references) return
  const used: References = {}
  env.usedReferences = used
  env.references = new Proxy<References>(env.references, {
    get(references, label: string) {
      if (references[label]) used[label] = references[label]
      return references[label]
    },
  })
}

function showUnused(state: StateCore) {
  const used: References | undefined = state.env.usedReferences
  if (!used) return
  state.tokens = state.tokens.flatMap((token) => {
    if (token.type !== 'definition') return token
    const { label, href }: Definition = token.meta
    // While an answer grows, it isn't known yet what refers to it.
    if (state.env.isGrowing || (used[label]?.href === href && linkTarget(href))) return []

    const create = (type: string, tag: string, nesting: 1 | 0 | -1) =>
      Object.assign(new state.Token(type, tag, nesting), {
        level: token.level + (nesting ? 0 : 1),
        block: true,
      })
    const opening = Object.assign(create('paragraph_open', 'p', 1), { map: token.map })
    const inline = Object.assign(create('inline', '', 0), { content: token.content, children: [] })
    state.md.inline.parse(token.content, state.md, {}, inline.children)
    return [opening, inline, create('paragraph_close', 'p', -1)]
  })
}
