/** `C++`, `C#`, `print()`, `.NET`, `--force`: the signs at their ends have no direction of their own. */
const NAME = String.raw`(?<![\w.])[a-z][\w.]{0,40}(?:\+\+?|#|\(\))(?![a-z])|(?<=^|[\s(«])(?:--?|[.@#$/])[a-z]\w{0,40}(?:\(\))?`
/** Nor has the sign of `-5%`, and the groups of `+98 21 8888 1234` or `2024-05-12` would stand in reverse order. */
const NUMBER_WITH_SIGNS = String.raw`(?<=^|[\s(«])(?:\+\d{1,3}(?:[ -]\d{2,4}){2,4}|\d{4}-\d\d-\d\d(?!\d)|[-+−±][$€£]?[\d۰-۹٠-٩][\d۰-۹٠-٩.,٫٬]*[%٪]?)`
const KEPT_LEFT_TO_RIGHT = new RegExp(`(${NAME}|${NUMBER_WITH_SIGNS})`, 'i')
/** Each name becomes an element, and thousands of them in one paragraph hold the page for seconds. */
const MOST_PIECES = 400

/** Cuts a right-to-left text so that every second piece is a name or number whose signs must stay on its side. */
export function splitAtLatinNames(text: string): string[] {
  const pieces = text.split(KEPT_LEFT_TO_RIGHT)
  return pieces.length > MOST_PIECES ? [text] : pieces
}
