/** `?as=phone` or `?as=desktop` lets a normal browser play the shell until its tab closes or `?as=browser`. */
export async function installDoubles() {
  const asked = new URLSearchParams(location.search).get('as')
  if (asked) sessionStorage.setItem('play-shell', asked)
  const shell = asked ?? sessionStorage.getItem('play-shell')
  if (shell === 'desktop') (await import('./desktopDouble')).installDesktopDouble()
  if (shell === 'phone' || shell === 'android' || shell === 'ios') {
    ;(await import('./phoneDouble')).installPhoneDouble(shell === 'ios' ? 'ios' : 'android')
  }
}

/** What the application asked of the simulated shell, for tests and for the curious. */
export function recordCall(name: string, ...args: unknown[]) {
  window.shellCalls ??= []
  window.shellCalls.push([name, ...args])
}

declare global {
  interface Window {
    shellCalls?: unknown[][]
  }
}
