/** Stands for what is JSON already. No data can look like it. */
const STAND_IN = `written ${Math.random()}`

let found: (readonly Uint8Array[])[] | undefined

/** To be answered by a `toJSON`, so that `writeJson` takes over these parts as they are. Nobody else can. */
export const standInFor = (json: readonly Uint8Array[]): string | undefined => {
  found?.push(json)
  return found && STAND_IN
}

/** The JSON of a value, in parts: a large result that comes as JSON isn't read and written once more. */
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
