/** Arabic letters that are spelled differently across keyboards and languages. */
const SAME_LETTERS: Record<string, string> = { ٱ: 'ا', ة: 'ه', ە: 'ه', ي: 'ی', ى: 'ی', ك: 'ک', đ: 'd' }
/** Accents, vowel signs and the tatweel. */
export const IGNORED_MARKS = '\u0300-\u036f\u064b-\u065f\u0670\u06d6-\u06ed\u0640'
const MARK = new RegExp(`[${IGNORED_MARKS}]`, 'g')

/**
 * Normalises a text for searching: case, accents, Arabic letter variants and digits. A zero-width
 * non-joiner becomes a space.
 */
export const foldSearchText = (text: string) =>
  text
    .normalize('NFKD')
    .replace(MARK, '')
    .toLowerCase()
    .replace(/[ٱةەيىكđ]/g, (letter) => SAME_LETTERS[letter]!)
    // The last four bits are the digit's value in both ranges.
    .replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) % 16))
    .replaceAll('٫', '.')
    .replace(/[\s\u200c]+/g, ' ')
    // "پنجره‌ی" is another spelling of "پنجرهٔ", whose mark is gone.
    .replace(/ه ی(?!\p{L})/gu, 'ه')
    .trim()
    .normalize('NFC')
