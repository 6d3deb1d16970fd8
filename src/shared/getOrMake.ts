interface Known<Key, Value> {
  get: (key: Key) => Value | undefined
  set: (key: Key, value: Value) => unknown
}

/** What is known by this key. When it is first asked for, it is made and kept. */
export const getOrMake = <Key, Value>(known: Known<Key, Value>, key: Key, make: () => Value): Value => {
  const value = known.get(key)
  if (value !== undefined) return value
  const made = make()
  known.set(key, made)
  return made
}
