/** Leaves it to the operating system to open the application. */
export function openAppAddress(address: string) {
  window.location.href = address
}
