import type { IncomingMessage } from 'node:http'

/** A page under a foreign name that resolves to this machine (DNS rebinding) sends that name as its `Host`. */
export function isOwnHost({ headers, socket }: IncomingMessage) {
  return ['127.0.0.1', 'localhost'].some((name) => headers.host === `${name}:${socket.localPort}`)
}
