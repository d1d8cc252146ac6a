import type { IncomingMessage } from 'node:http'

/** Prevents DNS rebinding by checking the `Host` header. */
export function isOwnHost({ headers, socket }: IncomingMessage) {
  return ['127.0.0.1', 'localhost'].some((name) => headers.host === `${name}:${socket.localPort}`)
}
