/** Opens the desktop or phone app through its custom URL scheme. */
export function openAppAddress(address: string) {
  window.location.href = address
}
