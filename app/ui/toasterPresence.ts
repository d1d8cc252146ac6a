let arrive: () => void

/** A toast that is raised before there is a place for toasts would be lost. */
export const toasterMounted = new Promise<void>((resolve) => {
  arrive = resolve
})
export const announceToaster = () => arrive()
