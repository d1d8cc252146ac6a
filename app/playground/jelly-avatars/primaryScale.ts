const PRIMARY_SCALE = {
  50: 'F4F4FF',
  100: 'DFE0FF',
  200: 'B6B9FF',
  300: '8E93FF',
  400: '656BFF',
  500: '3C44FF',
  600: '040EFF',
  700: '0008CB',
  800: '000693',
  950: '00033F',
}

/** The colours of these steps, as the list that the avatar kit picks from. */
export const primary = (...steps: (keyof typeof PRIMARY_SCALE)[]) => steps.map((step) => PRIMARY_SCALE[step])

export const WHITE = ['FFFFFF']
export const TRANSPARENT = ['00000000']
export const DEEP = primary(500, 600, 700, 800)
export const PASTEL = primary(100, 200, 300, 50)
