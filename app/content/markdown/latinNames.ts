/** `C++`, `C#`, `print()`, `.NET`, `--force`: the signs at their ends have no direction of their own. */
const NAME_WITH_SIGNS =
  /((?<![\w.])[a-z][\w.]{0,40}(?:\+\+?|#|\(\))(?![a-z])|(?<=^|[\s(«])(?:--?|[.@#$/])[a-z]\w{0,40}(?:\(\))?)/i

/** Cuts a right-to-left text so that every second piece is a Latin name whose signs must stay on its side. */
export const splitAtLatinNames = (text: string) => text.split(NAME_WITH_SIGNS)
