/** Arabic alone also writes in these letters: "سلام" counts as Persian, "كيف" doesn't. */
export const isPersian = (text: string) =>
  /[پچژگکی]/.test(text) || (/[\u0600-\u06ff]/.test(text) && !/[ةىيكأإ]/.test(text))
