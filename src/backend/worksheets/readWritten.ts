import { standInFor, type Written } from '@/shared/writtenJson'

export const encodeJson = (value: unknown) => new TextEncoder().encode(JSON.stringify(value))

export const readWritten = <T>(json: Written<T>): T => JSON.parse(String(Buffer.concat(json)))

/** A list that stays unread on its way to the page. Each piece is the JSON of some of its members, as a list. */
export const writtenList = <T>(pieces: Written<T[]>): T[] =>
  Object.defineProperty([], 'toJSON', {
    value: () => standInFor(pieces) ?? pieces.flatMap((piece) => readWritten([piece])),
  })
