import { expect, test } from 'vitest'
import { writeJson } from '@/shared/writtenJson'
import { openOutput } from './writtenResult'

const openRows = (...parts: string[]) =>
  openOutput({ resultSets: [{ columns: [], rowCount: 2, rowsJson: parts.map((part) => Buffer.from(part)) }] })

const join = (value: unknown): string =>
  writeJson(value)
    .map((part) => (typeof part === 'string' ? part : Buffer.from(part).toString()))
    .join('')

test('rows go to the window as they came, and are read only where somebody needs them', () => {
  const reply = { id: 1, value: [openRows('{"a":"é"}', ',{"a":2}'), openRows(), 'x'] }
  const sent = join(reply)
  expect(JSON.parse(sent)).toEqual(JSON.parse(JSON.stringify(reply)))
  expect(openRows('not read').resultSets).toHaveLength(1)
  expect(join(openRows('not read'))).toContain('"rows":[not read]')
})

test('what was changed on the way arrives changed', () => {
  const [set] = openRows('{"a":1}').resultSets
  if (!set) throw new Error('There is no result.')
  set.totalRowCountEstimate = 7
  expect(JSON.parse(join(set))).toMatchObject({ rows: [{ a: 1 }], totalRowCountEstimate: 7 })
  set.rows.push({ a: 2 })
  expect(JSON.parse(join({ ...set }))).toMatchObject({ rows: [{ a: 1 }, { a: 2 }], totalRowCountEstimate: 7 })
  expect(JSON.parse(join(set)).rows).toHaveLength(2)
})
