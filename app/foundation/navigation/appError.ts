import { shallowRef } from 'vue'

export interface AppError {
  statusCode?: number
  message?: string
  /** The page's code couldn't be loaded for lack of a connection. */
  isOffline?: boolean
}

const error = shallowRef<AppError | null>(null)

/** The error that replaces the current page. Clear it to show the page again. */
export const useAppError = () => error

export function showError(value: AppError) {
  error.value = value
}

export function clearError() {
  error.value = null
}

/**
 * True for errors in a component's setup or render, which leave the screen empty. In production, `source`
 * is a URL that ends in the error's code.
 */
export const isRenderFailure = (source: string) => /^(setup|render) function$|#runtime-[01]$/.test(source)
