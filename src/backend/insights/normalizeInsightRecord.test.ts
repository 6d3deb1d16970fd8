/*
 * Checks how an entry of the insights file becomes a record: what is filled in, what is kept as it
 * stands, and what makes the entry no record at all. The clock stands at zero, so a time filled in
 * by default is known.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { normalizeInsightRecord } from './normalizeInsightRecord'

/**
 * The smallest entry that is accepted. The blanks around the id must survive: they are trimmed for
 * the check but not in the result.
 */
const RAW = { id: ' i ', connectionId: 'c', visualType: 'bar', source: { kind: 'sql', sql: '' } }
const NOW = '1970-01-01T00:00:00.000Z'

beforeEach(() => {
  vi.useFakeTimers({ now: 0, toFake: ['Date'] })
})
afterEach(() => vi.useRealTimers())

test('what is missing gets its default', () => {
  expect(normalizeInsightRecord(RAW)).toEqual({
    ...RAW,
    schemaVersion: 1,
    name: 'Untitled Insight',
    encoding: { y: [] },
    filters: [],
    createdAt: NOW,
    updatedAt: NOW,
  })
})

// Each case spoils one thing, so the null can be traced to it.
test.each([
  ['no object', null],
  ['a list', [RAW]],
  ['a blank id', { ...RAW, id: '  ' }],
  ['a number for an id', { ...RAW, id: 1 }],
  ['no connection', { ...RAW, connectionId: undefined }],
  ['no visual type', { ...RAW, visualType: '' }],
  ['a list as source', { ...RAW, source: [] }],
])('no record: %s', (_, raw) => {
  expect(normalizeInsightRecord(raw)).toBeNull()
})

// Just the members named in the third column are compared. A missing updatedAt follows createdAt,
// hence "May" for both.
test.each([
  ['a name is trimmed', { name: ' Sales ' }, { name: 'Sales' }],
  ['there is one format', { schemaVersion: '7' }, { schemaVersion: 1 }],
  ['a time stays as written', { createdAt: 'May' }, { createdAt: 'May', updatedAt: 'May' }],
  ['a list is no encoding', { encoding: [1] }, { encoding: { y: [] } }],
  ['measures are a list', { encoding: { y: 'a', hue: 1 } }, { encoding: { y: [], hue: 1 } }],
  ['filters are a list', { filters: {} }, { filters: [] }],
  ['settings that are none stay', { decompConfig: null, tiles: 'x' }, { decompConfig: null, tiles: 'x' }],
  ['settings are completed', { calendarConfig: {} }, { calendarConfig: { cellShape: 'rounded' } }],
  ['a dashboard may be empty', { visualType: 'dashboard', tiles: [] }, { tiles: [] }],
  ['unknown members stay', { visualType: 'radar', extra: 1 }, { visualType: 'radar', extra: 1 }],
])('%s', (_, stored, expected) => {
  expect(normalizeInsightRecord({ ...RAW, ...stored })).toMatchObject(expected)
})

test('a background that is none is dropped', () => {
  // Null settings of a visual stay as they are, but a null background must leave no key.
  expect(normalizeInsightRecord({ ...RAW, background: null })).not.toHaveProperty('background')
})
