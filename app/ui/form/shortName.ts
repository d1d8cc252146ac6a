export const MIN_NAME_LENGTH = 3

/** A single one can be a word, and most words have two. */
const WORD_CHARACTER = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/u

export const isNameTooShort = (name: string) => name.length < MIN_NAME_LENGTH && !WORD_CHARACTER.test(name)
