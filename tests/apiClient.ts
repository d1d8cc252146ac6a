import type { Page } from '@playwright/test'
import { createOmbrixClient } from '../api/client'

/** Calls the service for the page's user, like another device. */
export const apiClient = (page: Page, service: string) =>
  createOmbrixClient({
    baseUrl: service,
    withCredentials: false,
    getHeaders: () => ({}),
    getAccessToken: async () => (await (await page.request.get(`${service}/auth/token`)).json()).token,
    onUnauthorized: (error) => Promise.reject(error),
  })
