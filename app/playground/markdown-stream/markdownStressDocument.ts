import text from './stressDocument.txt?raw'

/** One answer with nearly everything that an answer can hold, for trying out how it streams. */
export const MARKDOWN_STRESS_DOCUMENT = text.replaceAll('\n', '\r\n')
