/** Windows calls a key that writes two letters, like the Arabic “لا”, “Unidentified”. */
const NAMED_KEY = /^(?!Unidentified)[A-Z]\w+$/

/** Browsers that fill in a form send events without a key. */
export const writesText = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  !!key && !(ctrlKey || altKey || metaKey || NAMED_KEY.test(key))
