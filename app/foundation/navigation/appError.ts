import { shallowRef } from 'vue'

export interface AppError {
  statusCode?: number
  message?: string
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
