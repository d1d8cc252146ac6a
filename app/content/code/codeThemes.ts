export type CodeThemeMode = 'dark' | 'light'

export const DARK_CODE_THEMES = [
  'andromeeda',
  'aurora-x',
  'ayu-dark',
  'ayu-mirage',
  'catppuccin-frappe',
  'catppuccin-macchiato',
  'catppuccin-mocha',
  'dark-plus',
  'dracula',
  'dracula-soft',
  'everforest-dark',
  'github-dark',
  'github-dark-default',
  'github-dark-dimmed',
  'github-dark-high-contrast',
  'gruvbox-dark-hard',
  'gruvbox-dark-medium',
  'gruvbox-dark-soft',
  'horizon',
  'houston',
  'kanagawa-dragon',
  'kanagawa-wave',
  'laserwave',
  'material-theme',
  'material-theme-darker',
  'material-theme-ocean',
  'material-theme-palenight',
  'min-dark',
  'monokai',
  'night-owl',
  'nord',
  'one-dark-pro',
  'plastic',
  'poimandres',
  'red',
  'rose-pine',
  'rose-pine-moon',
  'slack-dark',
  'solarized-dark',
  'synthwave-84',
  'tokyo-night',
  'vesper',
  'vitesse-black',
  'vitesse-dark',
]

export const LIGHT_CODE_THEMES = [
  'ayu-light',
  'catppuccin-latte',
  'everforest-light',
  'github-light',
  'github-light-default',
  'github-light-high-contrast',
  'gruvbox-light-hard',
  'gruvbox-light-medium',
  'gruvbox-light-soft',
  'horizon-bright',
  'kanagawa-lotus',
  'light-plus',
  'material-theme-lighter',
  'min-light',
  'night-owl-light',
  'one-light',
  'rose-pine-dawn',
  'slack-ochin',
  'snazzy-light',
  'solarized-light',
  'vitesse-light',
]

export const DEFAULT_DARK_CODE_THEME = 'vitesse-dark'
export const DEFAULT_LIGHT_CODE_THEME = 'vitesse-light'

/** The stored theme if it exists in that mode, else the default. */
export function resolveCodeTheme(stored: unknown, mode: CodeThemeMode): string {
  const offered = mode === 'dark' ? DARK_CODE_THEMES : LIGHT_CODE_THEMES
  if (typeof stored === 'string' && offered.includes(stored)) return stored
  return mode === 'dark' ? DEFAULT_DARK_CODE_THEME : DEFAULT_LIGHT_CODE_THEME
}
