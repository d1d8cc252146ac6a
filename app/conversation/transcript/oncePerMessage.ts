/**
 * Caches a value per message object. Rows are rebuilt for every streamed chunk, but most messages are
 * unchanged.
 */
export function oncePerMessage<Message extends object, Value>(
  derive: (message: Message) => Value,
): (message: Message) => Value {
  const known = new WeakMap<Message, { value: Value }>()
  return (message) => {
    let entry = known.get(message)
    if (!entry) {
      entry = { value: derive(message) }
      known.set(message, entry)
    }
    return entry.value
  }
}
