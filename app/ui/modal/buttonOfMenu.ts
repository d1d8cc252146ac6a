/** The button of the menu that holds the element. For submenus, the outermost menu's button. */
export function buttonOfMenu(element: Element | null): HTMLElement | undefined {
  const label = element?.closest('[role="menu"]')?.getAttribute('aria-labelledby')
  const button = label ? document.getElementById(label) : null
  return button ? (buttonOfMenu(button) ?? button) : undefined
}
