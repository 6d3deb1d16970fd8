/*
 * Checks that `writeJson` cuts lists by the length of their text.
 */
import { expect, test } from 'vitest'
import { writeInPieces, writeJson } from './writtenJson'

test('a list of long rows is cut into more pieces than one of short rows, and none is lost', () => {
  const write = (length: number) => {
    const rows = Array.from({ length: 1000 }, (_, row) => ({ row, text: 'x'.repeat(length) }))
    const [list = []] = writeJson(writeInPieces(rows)).lists.values()
    const pieces = [...list].map(String)
    expect(pieces.flatMap((piece) => JSON.parse(piece))).toEqual(rows)
    return pieces
  }
  // Short rows: 100 first, then the other 900 together, as the maximum is 1000. Long rows stay
  // near 100 a piece.
  expect(write(10)).toHaveLength(2)
  expect(Math.max(...write(5000).map((piece) => piece.length))).toBeLessThan(600_000)
})
