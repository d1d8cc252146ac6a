/** How much larger than the usual 16 px the browser's own font size makes the page. */
const scale = Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16 || 1

/** Pixels of something that grows with the browser's font size, by its size under the usual one. */
export const remPx = (px: number) => px * scale
