/** Letters that keyboards, languages and habits write differently in the same word. */
const SAME_LETTERS: Record<string, string> = { ٱ: 'ا', ة: 'ه', ە: 'ه', ي: 'ی', ى: 'ی', ك: 'ک', đ: 'd' }
/** Accents, vowel signs and the tatweel. */
export const IGNORED_MARKS = '\u0300-\u036f\u064b-\u065f\u0670\u06d6-\u06ed\u0640'
const MARK = new RegExp(`[${IGNORED_MARKS}]`, 'g')

/** One spelling for what people take for the same words. A half-space becomes a blank. */
export const foldSearchText = (text: string) =>
  text
    .normalize('NFKD')
    .replace(MARK, '')
    .toLowerCase()
    .replace(/[ٱةەيىكđ]/g, (letter) => SAME_LETTERS[letter]!)
    // Both ranges of digits begin at a multiple of 16.
    .replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) % 16))
    .replace(/[\s\u200c]+/g, ' ')
    .trim()
    .normalize('NFC')
