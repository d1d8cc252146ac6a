import { base64UrlDecode } from '../handoff/handoffProtocol'
import { AuthControllerError } from '../requests/authErrors'

const ACCESS_TOKEN_REFRESH_MARGIN_MS = 30_000

interface TokenResponse {
  data?: { token?: string } | null
  error?: unknown
}

/** Caches the API access token until shortly before it expires. All callers share one refresh. */
export class AccessTokenManager {
  private cached?: { value: string; expiresAt: number }
  private inFlight?: Promise<string>
  private generation = 0

  constructor(
    private readonly fetchToken: () => Promise<TokenResponse>,
    private readonly now: () => number = Date.now,
  ) {}

  /** Also rejects a running refresh, whose token belongs to the old session. */
  clear() {
    this.cached = undefined
    this.inFlight = undefined
    this.generation++
  }

  async getToken({ forceRefresh = false } = {}): Promise<string> {
    if (forceRefresh) this.cached = undefined
    if (this.cached && this.cached.expiresAt - ACCESS_TOKEN_REFRESH_MARGIN_MS > this.now())
      return this.cached.value
    if (this.inFlight) return this.inFlight
    const refresh = this.refresh(this.generation)
    this.inFlight = refresh
    try {
      return await refresh
    } finally {
      if (this.inFlight === refresh) this.inFlight = undefined
    }
  }

  private async refresh(generation: number) {
    const { data, error } = await this.fetchToken()
    if (generation !== this.generation) {
      throw new AuthControllerError('TOKEN_INVALIDATED', 'The API access-token request was invalidated.', {
        status: 401,
      })
    }
    if (error || !data?.token) {
      throw new AuthControllerError('TOKEN_UNAVAILABLE', 'Unable to obtain an API access token.', {
        status: 401,
        cause: error ?? undefined,
      })
    }
    const lifetime = jwtLifetime(data.token, this.now())
    if (!lifetime) {
      throw new AuthControllerError('INVALID_TOKEN', 'The API access token has no valid expiration.', {
        status: 401,
      })
    }
    this.cached = { value: data.token, expiresAt: this.now() + lifetime }
    return data.token
  }
}

/** In milliseconds, relative to the server's clock if the token has an `iat`. 0 without a readable expiry. */
function jwtLifetime(token: string, now: number) {
  const { exp, iat } = jwtPayload(token)
  return typeof exp === 'number' ? exp * 1000 - (typeof iat === 'number' ? iat * 1000 : now) : 0
}

export function jwtPayload(token: string): Record<string, unknown> {
  try {
    return JSON.parse(base64UrlDecode(token.split('.')[1] ?? ''))
  } catch {
    return {}
  }
}
