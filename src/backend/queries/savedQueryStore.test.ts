/*
 * Checks how the store builds, lists, renames and deletes saved queries. Each test gets a new
 * store and a clock that stands at the epoch until the test moves it, so times can be compared
 * exactly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { isolateStorage } from '@/backend/testing/isolateStorage'
import type { QueryGraphIr } from '@/shared/designer/queryGraphIr'
import type { SavedQueryInput } from '@/shared/queries/savedQuery'
import { SavedQueryStore } from './savedQueryStore'

isolateStorage()

/**
 * The spaces around the name are there to show that saving trims it.
 */
const QUERY: SavedQueryInput = { id: 'q', connectionId: 'c', name: ' Totals ', kind: 'sql', sql: 'SELECT 1' }

let store: SavedQueryStore

beforeEach(() => {
  // Only Date is replaced; real timers go on running.
  vi.useFakeTimers({ now: 0, toFake: ['Date'] })
  store = new SavedQueryStore()
})

afterEach(() => vi.useRealTimers())

const createGraph = (...names: string[]): QueryGraphIr => ({
  dialect: 'sqlite',
  tables: names.map((name) => ({
    id: name,
    schema: '',
    name,
    alias: name,
    position: { x: 0, y: 0 },
    selectedColumns: [],
  })),
  joins: [],
  columns: [],
  visualSync: 'active',
})
/**
 * A graph without tables is the case that typed SQL drops and a visual query keeps.
 */
const EMPTY = createGraph()
const FULL = createGraph('t')

test.each([
  ['typed SQL has no graph', { queryGraphIr: EMPTY }, undefined],
  ['typed SQL with tables on the canvas keeps them', { queryGraphIr: FULL }, FULL],
  ['a visual query keeps an empty canvas', { kind: 'wizard', queryGraphIr: EMPTY }, EMPTY],
  ['SQL that opens on the canvas keeps it', { preferredMode: 'wizard', queryGraphIr: EMPTY }, EMPTY],
] as const)('%s', (_, change, graph) => {
  const saved = store.save({ ...QUERY, ...change })
  expect(saved.name).toBe('Totals')
  expect(saved.queryGraphIr).toEqual(graph)
  expect(store.get('q')).toEqual(saved)
})

test('a visual query saved without its graph keeps it until it becomes typed SQL', () => {
  store.save({ ...QUERY, kind: 'wizard', queryGraphIr: FULL })
  expect(store.save({ ...QUERY, kind: 'wizard' }).queryGraphIr).toEqual(FULL)
  // Neither kind nor mode is "wizard" now and no graph is given, so the stored one is dropped too.
  expect(store.save(QUERY)).not.toHaveProperty('queryGraphIr', FULL)
})

test('the list shows the queries of one connection, the last saved first', () => {
  for (const id of ['a', 'b', 'c']) store.save({ ...QUERY, id })
  store.save({ ...QUERY, id: 'd', connectionId: 'federation:1' })
  // Three queries share time 0, so saving "b" again at 1000 must bring it to the front, while "a"
  // and "c" keep their order.
  vi.setSystemTime(1000)
  expect(store.save({ ...QUERY, id: 'b', name: ' ' })).toMatchObject({
    name: 'Untitled Query',
    createdAt: '1970-01-01T00:00:00.000Z',
    updatedAt: '1970-01-01T00:00:01.000Z',
  })
  expect(store.list('c').map(({ id }) => id)).toEqual(['b', 'a', 'c'])
  // The query "d" belongs to another connection, so it isn't counted and survives.
  expect(store.deleteByConnection('c')).toBe(3)
  expect(store.deleteByConnection('c')).toBe(0)
  expect(store.list('federation:1')).toHaveLength(1)
})

test('renaming changes nothing but the name and the time', () => {
  const saved = store.save({ ...QUERY, preferredMode: 'wizard', queryGraphIr: FULL })
  vi.setSystemTime(1000)
  const renamed = { ...saved, name: 'Sums', updatedAt: '1970-01-01T00:00:01.000Z' }
  expect(store.rename('q', ' Sums ')).toEqual(renamed)
  // A blank name is refused here, whereas save replaces it with "Untitled Query".
  expect(store.rename('q', '  ')).toBeNull()
  expect(store.rename('unknown', 'Sums')).toBeNull()
  expect(store.get('q')).toEqual(renamed)
})
