import { shallowRef } from 'vue'

export interface AppError {
  statusCode?: number
  message?: string
  /** The page's code waits for a connection. */
  isOffline?: boolean
}

const error = shallowRef<AppError | null>(null)

/** What keeps the application from showing a page; the error page stands in its place until it is cleared. */
export const useAppError = () => error

export function showError(value: AppError) {
  error.value = value
}

export function clearError() {
  error.value = null
}

/**
 * Whether Vue caught the error in a component's setup or render, which leaves nothing on screen. A production
 * build names the source by a link that ends in its code.
 */
export const isRenderFailure = (source: string) => /^(setup|render) function$|#runtime-[01]$/.test(source)
