/*
 * Checks that the JSON of rows passes through unparsed until somebody reads it, and that changes
 * made on the way still arrive. `send` plays the whole trip: it writes a value, parses the lists
 * apart from the rest and puts them back.
 */
import { expect, test } from 'vitest'
import { putListsBack, writeJson } from '@/shared/writtenJson'
import { openOutput } from './writtenResult'

const openRows = (...parts: string[]) =>
  openOutput({ resultSets: [{ columns: [], rowCount: 2, rowsJson: parts.map((part) => Buffer.from(part)) }] })

/** What the window makes of it. */
const send = (value: unknown): unknown => {
  const { json, lists } = writeJson(value)
  const read = Array.from(lists, ([standIn, pieces]): [string, unknown[]] => [
    standIn,
    Array.from(pieces, (piece) => JSON.parse(String(piece))).flat(),
  ])
  return putListsBack(JSON.parse(json), new Map(read))
}

test('rows go to the window as they came, and are read only where somebody needs them', () => {
  const reply = { id: 1, value: [openRows('[{"a":"é"}]', '[{"a":2},{"a":3}]'), openRows(), 'x'] }
  expect(send(reply)).toEqual(JSON.parse(JSON.stringify(reply)))
  // This text is no JSON, so parsing it would throw: the test passes only while the rows stay
  // untouched.
  expect(openRows('not read').resultSets).toHaveLength(1)
  const { lists } = writeJson(openRows('not read'))
  expect(Array.from(lists.values(), (pieces) => [...pieces].join())).toEqual(['not read'])
})

test('what was changed on the way arrives changed', () => {
  const [set] = openRows('[{"a":1}]').resultSets
  if (!set) throw new Error('There is no result.')
  set.totalRowCountEstimate = 7
  expect(send(set)).toMatchObject({ rows: [{ a: 1 }], totalRowCountEstimate: 7 })
  set.rows.push({ a: 2 })
  // The spread reads `rows` into a plain property and leaves the hidden `toJSON` behind, so the
  // copy is written like any other object.
  expect(send({ ...set })).toMatchObject({ rows: [{ a: 1 }, { a: 2 }], totalRowCountEstimate: 7 })
  expect(send(set)).toMatchObject({ rows: [{ a: 1 }, { a: 2 }] })
})
