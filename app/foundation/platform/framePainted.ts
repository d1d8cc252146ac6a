/** Resolves once the next frame is on the screen. */
export const framePainted = () =>
  new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
