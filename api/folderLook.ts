/** Validates folder colours and icons, which are used as style and class. */
export const isFolderColor = (color: unknown): color is string =>
  typeof color === 'string' && /^#[\da-f]{6}$/i.test(color)

export const isFolderIcon = (icon: unknown): icon is string =>
  typeof icon === 'string' && /^icon-\[[\w-]{1,30}--[\w-]{1,70}\]$/.test(icon)
