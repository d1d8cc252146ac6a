/** Screen sizes with a splash image for the installed iOS app. */
export const SPLASH_SIZES: [width: number, height: number, ratio: number, stem: string][] = [
  [440, 956, 3, 'iPhone_17_Pro_Max__iPhone_16_Pro_Max'],
  [402, 874, 3, 'iPhone_17_Pro__iPhone_17__iPhone_16_Pro'],
  [430, 932, 3, 'iPhone_16_Plus__iPhone_15_Pro_Max__iPhone_15_Plus__iPhone_14_Pro_Max'],
  [420, 912, 3, 'iPhone_Air'],
  [393, 852, 3, 'iPhone_16__iPhone_15_Pro__iPhone_15__iPhone_14_Pro'],
  [428, 926, 3, 'iPhone_14_Plus__iPhone_13_Pro_Max__iPhone_12_Pro_Max'],
  [390, 844, 3, 'iPhone_16e__iPhone_14__iPhone_13_Pro__iPhone_13__iPhone_12_Pro__iPhone_12'],
  [375, 812, 3, 'iPhone_13_mini__iPhone_12_mini__iPhone_11_Pro__iPhone_XS__iPhone_X'],
  [414, 896, 3, 'iPhone_11_Pro_Max__iPhone_XS_Max'],
  [414, 896, 2, 'iPhone_11__iPhone_XR'],
  [320, 568, 2, '4__iPhone_SE__iPod_touch_5th_generation_and_later'],
  [1032, 1376, 2, '13__iPad_Pro_M4'],
  [1024, 1366, 2, '12.9__iPad_Pro'],
  [834, 1210, 2, '11__iPad_Pro_M4'],
  [834, 1194, 2, '11__iPad_Pro__10.5__iPad_Pro'],
  [820, 1180, 2, '10.9__iPad_Air'],
  [834, 1112, 2, '10.5__iPad_Air'],
  [810, 1080, 2, '10.2__iPad'],
  [768, 1024, 2, '9.7__iPad_Pro__7.9__iPad_mini__9.7__iPad_Air__9.7__iPad'],
]

type Orientation = 'landscape' | 'portrait'

export const splashFile = (stem: string, orientation: Orientation) =>
  `splash_screens/${stem}_${orientation}.png`

const splashLinks = (orientation: Orientation) =>
  SPLASH_SIZES.map(([width, height, ratio, stem]) => ({
    rel: 'apple-touch-startup-image',
    media: `screen and (device-width: ${width}px) and (device-height: ${height}px) and (-webkit-device-pixel-ratio: ${ratio}) and (orientation: ${orientation})`,
    href: `/${splashFile(stem, orientation)}`,
  }))

/** Also written into `index.html` at build time. */
export const HEAD_DEFAULTS = {
  meta: [
    { name: 'viewport', content: 'width=device-width, initial-scale=1, viewport-fit=cover' },
    { charset: 'utf-8' },
    { name: 'apple-mobile-web-app-capable', content: 'yes' },
    { name: 'apple-mobile-web-app-status-bar-style', content: 'default' },
    { name: 'apple-mobile-web-app-title', content: 'Zorvan' },
    { name: 'theme-color', media: '(prefers-color-scheme: light)', content: '#ffffff' },
    { name: 'theme-color', media: '(prefers-color-scheme: dark)', content: '#000000' },
  ],
  link: [
    { rel: 'apple-touch-icon', href: '/apple-touch-icon.png' },
    { rel: 'apple-touch-startup-image', href: '/logo-full-white.png' },
    ...splashLinks('landscape'),
    ...splashLinks('portrait'),
  ],
}
