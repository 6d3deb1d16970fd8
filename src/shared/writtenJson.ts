/** Marks the places of parts that are JSON already. It is random, so no data can equal it. */
const STAND_IN = `written ${Math.random()}`

let found: (readonly Uint8Array[])[] | undefined

/** For a `toJSON` to return inside `writeJson`, which then inserts these parts unchanged. */
export const standInFor = (json: readonly Uint8Array[]): string | undefined => {
  found?.push(json)
  return found && STAND_IN
}

/** The JSON of a value, in parts, so that a large result that is JSON already isn't written again. */
export const writeJson = (value: unknown): (string | Uint8Array)[] => {
  const written: (readonly Uint8Array[])[] = []
  found = written
  try {
    const text = JSON.stringify(value)
    if (written.length === 0) return [text]
    return text.split(`"${STAND_IN}"`).flatMap((part, index) => [part, ...(written[index] ?? [])])
  } finally {
    found = undefined
  }
}
