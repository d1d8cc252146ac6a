/** A character as it is, or percent-encoded once or more, as inside `returnTo`. */
const anyEncoding = (character: string) =>
  `(?:[${character}]|%(?:25)*${character.charCodeAt(0).toString(16)})`

const SLASH = anyEncoding('/')
const SEPARATOR = `(?:${['?', '&', '#'].map(anyEncoding).join('|')})`

/** `id` is an invitation's. */
const SECRET_PARAMETER = new RegExp(
  `(${SEPARATOR}(?:token|state|code_challenge|email|id)${anyEncoding('=')})[^&#\\s"]+`,
  'gi',
)
const SHARE_ID = new RegExp(`(${SLASH}shared${SLASH}chat${SLASH})[^/?&#\\s"]+`, 'gi')

/** Takes out of any text with addresses in it what would open an account, a share or an invitation. */
export const redactSecrets = (text: string) =>
  text.replace(SECRET_PARAMETER, '$1redacted').replace(SHARE_ID, '$1redacted')

const hasSecret = (address: string) => redactSecrets(address) !== address

/** Password reset and sign-in handoff: no outside script is loaded there. */
export const isCredentialPage = (path: string) =>
  /^\/(auth\/(reset-password|handoff)|desktop-auth)(\/|$)/i.test(path)

/** Marketing tags read the address and the referrer by themselves, so they can't be given a redacted one. */
export const isHiddenFromTags = () =>
  isCredentialPage(location.pathname) || hasSecret(location.href) || hasSecret(document.referrer)
