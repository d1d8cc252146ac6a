/** A channel to this browser's other windows. Without cookies, Firefox has none. */
export function openChannel(name: string): Pick<BroadcastChannel, 'postMessage' | 'onmessage'> {
  try {
    return new BroadcastChannel(name)
  } catch {
    return { postMessage() {}, onmessage: null }
  }
}
