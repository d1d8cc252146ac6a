type Listener<Value> = (value: Value) => void

/** A minimal event emitter. */
export function createListeners<Value>() {
  const listeners = new Set<Listener<Value>>()
  return {
    add(listener: Listener<Value>) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    emit(value: Value) {
      for (const listener of listeners) listener(value)
    },
  }
}
