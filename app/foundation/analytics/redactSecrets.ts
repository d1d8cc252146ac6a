/** Matches a character plain or percent-encoded, also repeatedly, as inside `returnTo`. */
const anyEncoding = (character: string) =>
  `(?:[${character}]|%(?:25)*${character.charCodeAt(0).toString(16)})`

const SLASH = anyEncoding('/')
const SEPARATOR = `(?:${['?', '&', '#'].map(anyEncoding).join('|')})`

/** `id` is an invitation id. */
const SECRET_PARAMETER = new RegExp(
  `(${SEPARATOR}(?:token|state|code_challenge|email|id)${anyEncoding('=')})[^&#\\s"]+`,
  'gi',
)
const SHARE_ID = new RegExp(`(${SLASH}shared${SLASH}chat${SLASH})[^/?&#\\s"]+`, 'gi')

/** Redacts URL parts that would give access to an account, a share or an invitation. */
export const redactSecrets = (text: string) =>
  text.replace(SECRET_PARAMETER, '$1redacted').replace(SHARE_ID, '$1redacted')

const hasSecret = (address: string) => redactSecrets(address) !== address

/** Password reset and sign-in handoff. No third-party scripts are loaded there. */
export const isCredentialPage = (path: string) =>
  /^\/(auth\/(reset-password|handoff)|desktop-auth)(\/|$)/i.test(path)

/** Marketing tags read the URL and the referrer by themselves, so these can't be redacted. */
export const isHiddenFromTags = () =>
  isCredentialPage(location.pathname) || hasSecret(location.href) || hasSecret(document.referrer)
