/** The browser's font size relative to 16 px. */
const scale = Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1

/** Converts pixels at the default font size to pixels at the browser's. */
export const remPx = (px: number) => px * scale
