/** `C++`, `C#`, `print()`, `.NET`, `--force`: the signs at their ends have no direction of their own. */
const NAME_WITH_SIGNS =
  /((?<![\w.])[a-z][\w.]{0,40}(?:\+\+?|#|\(\))(?![a-z])|(?<=^|[\s(«])(?:--?|[.@#$/])[a-z]\w{0,40}(?:\(\))?)/i
/** Each name becomes an element, and thousands of them in one paragraph hold the page for seconds. */
const MOST_PIECES = 400

/** Cuts a right-to-left text so that every second piece is a Latin name whose signs must stay on its side. */
export function splitAtLatinNames(text: string): string[] {
  const pieces = text.split(NAME_WITH_SIGNS)
  return pieces.length > MOST_PIECES ? [text] : pieces
}
