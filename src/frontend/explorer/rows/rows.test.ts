/*
 * Checks the explorer's rows from end to end: the order of sections by role, the choice of top
 * items, row keys, moves by key and the wording of ages and counts. Most row tests compare only
 * the keys, since these name both the kind of a row and its item. The lists come from the real
 * builders, fed with made-up catalogs and insights, so sorting and favorite lookup are tested
 * along with buildTreeRows.
 */
import { expect, test } from 'vitest'
import { DEFAULT_EXPANDED_SECTIONS } from '@/frontend/explorer/expandedSections'
import { listSectionBlocks } from '@/frontend/explorer/sections'
import { getFavoriteRef } from '@/frontend/state/items/explorerItem'
import { buildItemLists } from '@/frontend/state/items/itemLists'
import { resolveConnectionFavorites } from '@/frontend/state/items/useItemLists'
import { insightOf, sourcesWith } from '@/frontend/state/testing/testItems'
import { tableOf } from '@/frontend/state/testing/testWorkbench'
import { formatRowCount } from '@/shared/counts'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { ROLE_PRESETS } from '@/shared/roles/rolePresets'
import type { WorkspaceRole } from '@/shared/roles/workspaceRole'
import { buildTreeRows } from './buildTreeRows'
import type { ExplorerRow } from './explorerRow'
import { nextRow } from './nextRow'
import { formatRelativeAccessHint } from './recencyHint'

type Tree = Parameters<typeof buildTreeRows>[0]

/**
 * One expanded tables section without favorites or recency is the starting point; a test overrides
 * just the inputs that it is about.
 */
const treeOf = (more: Partial<Tree> = {}) =>
  buildTreeRows({
    blocks: [['tables']],
    expandedSections: DEFAULT_EXPANDED_SECTIONS,
    lists: buildItemLists(sourcesWith()),
    favorites: [],
    mruByConnection: {},
    connectionId: 'a',
    ...more,
  })

const keys = (rows: ExplorerRow[]) => rows.map(({ key }) => key)

/**
 * Names count down, so a count of 11 gives T11 to T01. Rows that begin with T01 therefore prove
 * sorting, not the input order. The padding to two digits keeps T02 before T10.
 */
const listsWithTables = (count: number) =>
  buildItemLists(
    sourcesWith({
      catalog: catalogWith({
        tables: Array.from({ length: count }, (_, at) => tableOf(`T${String(count - at).padStart(2, '0')}`)),
      }),
    }),
  )

test.each<[WorkspaceRole, string]>([
  ['dba', 'favorites | tables views procedures functions triggers | savedQueries | localFiles'],
  ['analyst', 'favorites | insights | worksheets | savedQueries | tables views | localFiles'],
])('a %s finds the sections in the order of the role', (role, expected) => {
  // In the expected text a space separates sections of one block and a bar separates blocks.
  const blocks = listSectionBlocks(role, ROLE_PRESETS[role].defaultCapabilities)
  expect(blocks.map((block) => block.join(' ')).join(' | ')).toBe(expected)
})

test('nine items are all of them; of more, the last used come first and one row leads to the rest', () => {
  expect(treeOf({ lists: listsWithTables(9) })).toHaveLength(1 + 9)

  const used = (itemKey: string, lastAccessedAt: number) => ({ itemKey, lastAccessedAt, accessCount: 1 })
  // The entry "dropped" has the latest time but names no table, so it must not use up a place. T10
  // (5) then comes before T07 (2), seven unused tables follow by name, and T09 and T11 are left to
  // the rest row.
  const mruByConnection = { a: { tables: [used('T07', 2), used('dropped', 9), used('T10', 5)] } }
  const rows = treeOf({ lists: listsWithTables(11), mruByConnection })
  expect(keys(rows)).toEqual([
    'section:tables',
    ...['T10', 'T07', 'T01', 'T02', 'T03', 'T04', 'T05', 'T06', 'T08'].map((name) => `tbl:${name}`),
    'rest:tables',
  ])
})

test('a function keeps its star, and has a row of its own, when it gains an overload', () => {
  const area = { schema: 'public', name: 'area', fullName: 'public.area', kind: 'function' } as const
  const first = { ...area, signature: '(integer)' }
  // Both overloads share one full name, so only the signature can keep their ids, and with them
  // their row keys, apart.
  const functions = [first, { ...area, signature: '(text)' }].map((area) => ({ ...area, isOverloaded: true }))
  const lists = buildItemLists(sourcesWith({ catalog: catalogWith({ functions }) }))
  // The reference is made from the function before it was marked as overloaded, and must still
  // resolve to it in lists where both are marked.
  const favorites = resolveConnectionFavorites([getFavoriteRef({ kind: 'function', routine: first })], lists)
  const expandedSections = { ...DEFAULT_EXPANDED_SECTIONS, functions: true }
  expect(keys(treeOf({ blocks: [['favorites', 'functions']], lists, favorites, expandedSections }))).toEqual([
    'section:favorites',
    'fav-func:public.area(integer)',
    'section:functions',
    'func:public.area(integer)',
    'func:public.area(text)',
  ])
})

test('a favourite has a row of its own beside the one in its section', () => {
  const lists = buildItemLists(
    sourcesWith({ savedInsights: [insightOf('old', '2026-01'), insightOf('new', '2026-02')] }),
  )
  // The favorite is the first insight of the unsorted list, "old", while the section below shows
  // "new" first.
  const rows = treeOf({ blocks: [['favorites'], ['insights']], lists, favorites: lists.insights.slice(0, 1) })
  expect(keys(rows)).toEqual(['section:favorites', 'fav-ins:old', 'section:insights', 'ins:new', 'ins:old'])
})

test.each([
  ['ArrowDown', 1, 2],
  ['ArrowUp', 0, 0],
  ['End', 0, 3],
  ['ArrowLeft', 2, 0],
  ['ArrowRight', 0, 1],
  ['ArrowRight', 3, 3],
  ['x', 0, undefined],
])('%s leads from row %i to %s', (key, from, to) => {
  // This gives four rows: the tables heading at 0, two tables at 1 and 2, and the collapsed
  // procedures heading at 3. ArrowRight on row 3 stays there because no row follows it.
  const rows = treeOf({ blocks: [['tables'], ['procedures']], lists: listsWithTables(2) })
  expect(nextRow(rows, from, key)).toBe(to)
})

const day = 86_400

test.each([
  [59, 'just now'],
  [-5, 'just now'],
  [60, '1m ago'],
  [3_599, '59m ago'],
  [3_600, '1h ago'],
  [day - 1, '23h ago'],
  [400 * day, '400d ago'],
])('an access %i seconds ago reads "%s"', (seconds, expected) => {
  // A fixed now makes the ages exact; the case of -5 seconds is an access after now.
  const now = 1e12
  expect(formatRelativeAccessHint(now - seconds * 1000, now)).toBe(`Last accessed ${expected}`)
})

test.each([
  [999, '999'],
  [1_000, '1.0k'],
  [12_345, '12.3k'],
  [2_500_000, '2.5M'],
])('%i rows are written as %s', (rows, expected) => {
  expect(formatRowCount(rows)).toBe(expected)
})
