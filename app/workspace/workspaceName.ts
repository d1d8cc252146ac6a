/** Maximum length accepted by the server. */
export const MAX_NAME_LENGTH = 100
