import { isWritten, standInFor, type Written } from '@/shared/writtenJson'

export const encodeJson = (value: unknown) => new TextEncoder().encode(JSON.stringify(value))

export const readWritten = <T>(json: Written<T>): T => JSON.parse(String(Buffer.concat(json)))

/** For the arguments of a store, which may come as they were written. */
export const readIfWritten = (value: unknown): unknown => (isWritten(value) ? readWritten(value) : value)

/** Each piece is the JSON of some members, as a list. */
export const readPieces = <T>(pieces: Written<T[]>): T[] => pieces.flatMap((piece) => readWritten([piece]))

/** A list that stays unread on its way to the page. */
export const writtenList = <T>(pieces: Written<T[]>): T[] =>
  Object.defineProperty([], 'toJSON', {
    value: () => standInFor(pieces) ?? readPieces(pieces),
  })
