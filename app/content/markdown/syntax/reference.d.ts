declare module 'markdown-it/lib/rules_block/reference.mjs' {
  const reference: import('markdown-it/lib/parser_block.mjs').RuleBlock
  export default reference
}
