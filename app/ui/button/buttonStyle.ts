import './button.css'

export type ButtonVariant =
  'default' | 'neutral' | 'secondary' | 'outline' | 'outlineTransparent' | 'ghost' | 'destructive' | 'link'
type ButtonSize = 'default' | 'xs' | 'sm' | 'lg' | 'icon' | 'icon-sm' | 'icon-xs'

export interface ButtonStyle {
  variant?: ButtonVariant
  size?: ButtonSize
}

/** The classes that make any element look like a `Button`. */
export function buttonStyle({ variant = 'default', size = 'default' }: ButtonStyle = {}): string {
  return `ui-button ui-button-${variant} ui-button-size-${size}`
}
