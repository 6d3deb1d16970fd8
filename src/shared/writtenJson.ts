/** The encoded JSON of a value, cut between characters: a large one is then neither written nor sent at once. */
export type Written<T> = Uint8Array<ArrayBuffer>[] & { readonly value?: T }

export const isWritten = (value: unknown): value is Written<unknown> =>
  Array.isArray(value) && value[0] instanceof Uint8Array

/** The memory of all bytes within a value. Threads hand it over, since to copy 50 MB takes a third of a second. */
export const findBuffers = (value: unknown): ArrayBuffer[] => {
  if (value instanceof Uint8Array) return value.buffer instanceof ArrayBuffer ? [value.buffer] : []
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(findBuffers) : []
}

/** A list in pieces, each of them the JSON of a shorter list. */
type WrittenList = Iterable<string | Uint8Array>

/** Marks the places of such lists in the JSON around them. It is random, so no data can equal it. */
const STAND_IN = `written ${Math.random()}`

let found: Map<string, WrittenList> | undefined

/** For a `toJSON` to return inside `writeJson`; undefined elsewhere. */
export const standInFor = (list: WrittenList): string | undefined => {
  if (!found) return undefined
  const standIn = `${STAND_IN} ${found.size}`
  found.set(standIn, list)
  return standIn
}

/** The JSON of a value, and the lists that are left out of it, by the texts that stand in their places. */
export const writeJson = (value: unknown): { json: string; lists: Map<string, WrittenList> } => {
  const lists = new Map<string, WrittenList>()
  found = lists
  try {
    return { json: JSON.stringify(value), lists }
  } finally {
    found = undefined
  }
}

const MOST_MEMBERS = 1000

/** So much text can be written, sent and read without a noticeable halt. */
const PIECE_LENGTH = 500_000

export const FIRST_MEMBERS = 100

/** How many members the next piece takes: rows of many columns are long, and probably all alike. */
export const countNextMembers = (count: number, length: number): number =>
  Math.min(MOST_MEMBERS, Math.ceil((count * PIECE_LENGTH) / length))

/** The JSON of a long list, as that of shorter ones. */
export function* writePieces(list: readonly unknown[]): Generator<string> {
  let count = FIRST_MEMBERS
  for (let start = 0; start < list.length; ) {
    const piece = JSON.stringify(list.slice(start, start + count))
    yield piece
    start += count
    count = countNextMembers(count, piece.length)
  }
}

/** Has `writeJson` leave this list out if it is long. May be called again for the same list. */
export const writeInPieces = <T>(list: T[]): T[] => {
  if (list.length <= FIRST_MEMBERS) return list
  const toJSON = () => standInFor(writePieces(list)) ?? list
  return Object.defineProperty(list, 'toJSON', { value: toJSON, configurable: true })
}

/** Puts each list back into its place in a value that was JSON. */
export const putListsBack = (value: unknown, lists: ReadonlyMap<unknown, unknown[]>): unknown => {
  if (typeof value !== 'object' || value === null) return lists.get(value) ?? value
  const members = value as Record<string, unknown>
  for (const name in members) {
    const member = putListsBack(members[name], lists)
    if (member !== members[name]) members[name] = member
  }
  return value
}
