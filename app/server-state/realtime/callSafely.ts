/** An exception in one handler must not keep an event from the next. */
export function callSafely(handler: () => void) {
  try {
    handler()
  } catch (error) {
    console.error(error)
  }
}
