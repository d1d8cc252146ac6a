/** A folder's colour becomes a style and its icon a class, so nothing else may pass for one. */
export const isFolderColor = (color: unknown): color is string =>
  typeof color === 'string' && /^#[\da-f]{6}$/i.test(color)

export const isFolderIcon = (icon: unknown): icon is string =>
  typeof icon === 'string' && /^icon-\[[\w-]{1,30}--[\w-]{1,70}\]$/.test(icon)
