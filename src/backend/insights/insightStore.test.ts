/*
 * Checks the insight store against the JSON file it writes. Each test starts with a new store and
 * a clock that stands at zero, so times can be compared exactly. Several tests write the file
 * themselves, to see how the store deals with unknown members or broken content.
 */
import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getStorageDir } from '@/backend/stores/storageDir'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { InsightRecordInput } from '@/shared/insights/insightRecord'
import { InsightStore } from './insightStore'

isolateStorage()

/**
 * The blanks around the name are there on purpose: a saved record must have it trimmed.
 */
const INPUT: InsightRecordInput = {
  id: 'i',
  connectionId: 'c',
  name: ' Revenue ',
  visualType: 'bar',
  source: { kind: 'table', schema: 'dbo', tableName: 'orders', fullName: 'dbo.orders' },
  encoding: { y: [] },
  filters: [],
}

let store: InsightStore
const getPath = () => join(getStorageDir(), 'saved-insights.json')
const readFile = () => JSON.parse(readFileSync(getPath(), 'utf8'))

beforeEach(() => {
  // Just Date is faked, so timers run as usual. The clock moves when a test sets it.
  vi.useFakeTimers({ now: 0, toFake: ['Date'] })
  store = new InsightStore()
})

afterEach(() => vi.useRealTimers())

test('a save replaces the whole record where it stands, but not its first time', () => {
  for (const id of ['a', 'b']) store.save({ ...INPUT, id, description: 'old' })
  vi.setSystemTime(1000)
  // The spread adds a member that the input type doesn't know. Neither it nor the old description
  // may be in the result.
  const saved = store.save({ ...INPUT, id: 'a', ...{ added: true } })
  expect(saved).toEqual({
    ...INPUT,
    id: 'a',
    schemaVersion: 1,
    name: 'Revenue',
    createdAt: '1970-01-01T00:00:00.000Z',
    updatedAt: '1970-01-01T00:00:01.000Z',
  })
  // The saved record keeps its first place in the file, ahead of b.
  expect(readFile()).toEqual([saved, store.get('b')])
})

test('a save takes nothing from its caller but values', () => {
  const source = { ...INPUT.source }
  const { id, ...unsaved } = INPUT
  // NaN has no form in JSON. It must be replaced before the record is returned, or the answer
  // would differ from what is read later.
  const saved = store.save({ ...unsaved, source, mapConfig: { clusterRadiusPx: Number.NaN } })
  expect(saved.id).toMatch(/^[\da-f-]{36}$/)
  expect(saved.source).not.toBe(source)
  expect(saved).toEqual(store.get(saved.id))
})

test.each([
  ['no connection', { connectionId: ' ' }],
  ['no visual type', { visualType: undefined }],
  ['no source', { source: undefined }],
  ['a source that is none', { source: [] }],
  ['a blank id', { id: ' ' }],
])('what no read would find is not saved: %s', (_, change) => {
  // This record is there to show that a refused save leaves the file as it was.
  const kept = store.save(INPUT)
  const request: InsightRecordInput = Object.assign({ ...INPUT, id: 'new' }, change)
  expect(() => store.save(request)).toThrow('one is missing')
  expect(readFile()).toEqual([kept])
})

test('settings are completed when a record is saved, a missing one stays missing', () => {
  // Null counts as given and is completed with defaults, while calendarConfig is absent here and
  // must stay so. In the list of tiles, null is passed through.
  const request: InsightRecordInput = Object.assign(
    { ...INPUT },
    {
      encoding: undefined,
      decompConfig: null,
      background: null,
      dashboardConfig: { animateOnLoad: 'no', other: 1 },
      tiles: [null, { id: 't', calendarConfig: null }],
    },
  )
  const saved = store.save(request)
  expect(saved).toMatchObject({
    encoding: { y: [] },
    decompConfig: { explainByFields: [], maxNodesPerLevel: 8 },
    background: { kind: 'none', intensity: 'balanced', blur: false },
    dashboardConfig: { animateOnLoad: true },
    tiles: [null, { id: 't', calendarConfig: { rangeMode: 'rolling_12m' } }],
  })
  // The dashboard settings are rebuilt from known members, so an extra one is lost on a save.
  expect(saved.dashboardConfig).not.toHaveProperty('other')
  expect(saved).not.toHaveProperty('calendarConfig')
  expect(store.get('i')).toEqual(saved)
})

test('a copy and a new name keep what this version does not know', () => {
  // Written past the store, as a file with a member that the code has no name for.
  writeFileSync(getPath(), JSON.stringify([{ ...INPUT, tiles: [{ id: 't' }], fromTomorrow: [1] }]))
  // A blank name is refused with null, just like an unknown id.
  expect(store.rename('i', ' ')).toBeNull()
  expect(store.rename('unknown', 'Sales')).toBeNull()
  expect(store.duplicate('unknown')).toBeNull()

  expect(store.rename('i', ' Sales ')).toMatchObject({ name: 'Sales', fromTomorrow: [1] })
  const copy = store.duplicate('i')
  expect(copy).toMatchObject({ name: 'Sales (Copy)', fromTomorrow: [1] })
  // The copied tile equals the first one but for its id.
  expect(copy?.tiles).toEqual([{ ...store.get('i')?.tiles?.[0], id: expect.stringMatching(/^tile-.{36}$/) }])
  expect(readFile()).toEqual([store.get('i'), copy])
  expect(copy?.id).not.toBe('i')
  // A save, unlike a rename or a copy, takes nothing but the request, so the unknown member goes.
  expect(store.save(INPUT)).not.toHaveProperty('fromTomorrow')
})

test('a list shows one connection, the last change first', () => {
  for (const id of ['a', 'b', 'd']) store.save({ ...INPUT, id })
  // Connection ids are compared with their case: this one belongs to C and not to c.
  store.save({ ...INPUT, id: 'e', connectionId: 'C' })
  vi.setSystemTime(1000)
  store.rename('b', 'Sales')
  // The rename at 1000 puts b first; a and d share the time 0 and keep their order.
  expect(store.list('c').map(({ id }) => id)).toEqual(['b', 'a', 'd'])
  expect(store.delete('a')).toBe(true)
  expect(store.delete('a')).toBe(false)
  // Of the three records of c, a is already deleted, so b and d are left to count.
  expect(store.deleteByConnection('c')).toBe(2)
  expect(store.deleteByConnection('c')).toBe(0)
  expect(readFile()).toHaveLength(1)
})

test('the insights of an unreadable file can still be rescued', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The text breaks off in the middle of a member, so it can't be parsed.
  writeFileSync(getPath(), '[{"id": "i", "connec')
  expect(store.list('c')).toEqual([])
  expect(store.delete('i')).toBe(false)
  store.save(INPUT)
  expect(store.list('c')).toHaveLength(1)
  // The save above wrote a new list, yet the old text must still be found, under a name of its
  // own.
  expect(readFileSync(getPath().replace('.json', '.unreadable-1.json'), 'utf8')).toContain('"connec')
  warn.mockRestore()
})

test('a write that fails costs no insight', () => {
  const kept = store.save(INPUT)
  // A directory in the place of the temporary file makes the write fail.
  mkdirSync(`${getPath()}.tmp`)
  expect(() => store.save({ ...INPUT, id: 'new' })).toThrow()
  expect(readFile()).toEqual([kept])
})
