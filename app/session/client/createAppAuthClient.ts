import { emailOTPClient, inferAdditionalFields, jwtClient } from 'better-auth/client/plugins'
import { createAuthClient } from 'better-auth/vue'
import { ANSWER_TIMEOUT_MS } from '../requests/authRequest'
import { nativeIosFetch } from './nativeIosFetch'

export type AppAuthClient = ReturnType<typeof createAppAuthClient>

export const createAppAuthClient = (endpoint: string) =>
  createAuthClient({
    baseURL: `${endpoint}/auth`,
    fetchOptions: {
      credentials: 'include',
      customFetchImpl: nativeIosFetch,
      timeout: ANSWER_TIMEOUT_MS,
    },
    plugins: [
      emailOTPClient(),
      jwtClient({ jwks: { jwksPath: '/.well-known/jwks.json' } }),
      inferAdditionalFields({
        user: {
          uid: { type: 'string', required: true, input: false },
          locale: { type: 'string', required: false, input: false },
        },
      }),
    ],
  })
