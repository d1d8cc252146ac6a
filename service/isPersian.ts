/** Text with Arabic-only letters isn't Persian: "سلام" counts as Persian, "كيف" doesn't. */
export const isPersian = (text: string) =>
  /[پچژگکی]/.test(text) || (/[\u0600-\u06ff]/.test(text) && !/[ةىيكأإ]/.test(text))
