import { useUserAgent } from '../platform/useUserAgent'

const { isApple } = useUserAgent()

/** Windows calls a key that writes two letters, like the Arabic “لا”, “Unidentified”. */
const NAMED_KEY = /^(?!Unidentified)[A-Z]\w+$/

/** Option writes characters such as “@”. Browsers that fill in a form send events without a key. */
export const writesText = ({ key, ctrlKey, altKey, metaKey }: KeyboardEvent) =>
  !!key && !(ctrlKey || (altKey && !isApple.value) || metaKey || NAMED_KEY.test(key))
