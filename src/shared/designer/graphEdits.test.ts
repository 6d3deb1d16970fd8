/*
 * Runs the graph edits on a small SQLite graph and checks the rows, ticks and joins that come out,
 * often through the SQL emitted from them. Edits return a new graph, so a test can chain them and
 * compare the result with an earlier graph to prove that an undo is complete. The last table of
 * cases checks which stored graphs count as drawable.
 */
import { expect, test } from 'vitest'
import { blankWizardIr } from './defaultWizardIr'
import { emitSqlFromIr } from './emit/emitSqlFromIr'
import {
  addCustomQbeColumn,
  addJoin,
  areJoined,
  cycleJoinType,
  listTicks,
  removePreservedFilter,
  removeQbeColumn,
  removeTable,
  restoreTable,
  toggleColumn,
  toggleGroupBy,
  updateQbeColumn,
} from './graphEdits'
import { isDrawableGraph } from './isDrawableGraph'
import type { QueryGraphColumn, QueryGraphIr } from './queryGraphIr'

/**
 * The id doubles as name and alias, so the card called or needs quotes as an SQL keyword, while c
 * does not.
 */
const card = (id: string) => ({
  id,
  schema: '',
  name: id,
  alias: id,
  position: { x: 0, y: 0 },
  selectedColumns: [],
})
const graph: QueryGraphIr = { ...blankWizardIr('sqlite'), tables: [card('or'), card('c')] }
const orders = { tableId: 'or', columnName: 'CustomerID' }
const customers = { tableId: 'c', columnName: 'ID' }
const fields = ({ columns }: QueryGraphIr) => columns.map((row) => `${row.expression} ${row.aggregate}`)

test('a tick writes a name that is no SQL, and unticking finds it with or without quotes', () => {
  const ticked = toggleColumn(graph, 'or', 'Price-Tax')
  expect(fields(ticked)).toEqual(['"or"."Price-Tax" NONE'])
  const rewritten = (expression: string) => updateQbeColumn(ticked, ticked.columns[0]!.id, { expression })
  // Names match without regard to case, and the whole graph is compared, so the tick has to go
  // along with the row.
  expect(toggleColumn(ticked, 'or', 'price-tax')).toEqual(graph)
  expect(toggleColumn(rewritten('or.Price-Tax'), 'or', 'Price-Tax')).toEqual(graph)
  // The rewritten row no longer holds the column, so unticking clears the card's tick and leaves
  // the user's expression alone.
  expect(fields(toggleColumn(rewritten('1 + 1'), 'or', 'Price-Tax'))).toEqual(['1 + 1 NONE'])
})

test('brought-in SQL has its columns unticked and ticked like any other, and keeps its filters and sums', () => {
  const row = (expression: string, more: Partial<QueryGraphColumn> = {}) =>
    ({
      id: expression + more.aggregate,
      tableId: 'c',
      tableAlias: 'c',
      expression,
      aggregate: 'NONE',
      show: true,
      ...more,
    }) as const
  const named = { ...card('c'), selectedColumns: ['Name', 'Region', 'Total'] }
  const columns = [
    row('Name'),
    row('Region', { criteria: "= 'EU'", sort: 'ASC' }),
    row('Total', { aggregate: 'GROUP_BY' }),
    row('Total', { aggregate: 'SUM' }),
  ]
  const brought: QueryGraphIr = { ...graph, tables: [named], columns }
  // Name has nothing to keep and goes. Region loses its sort because the query is grouped, but its
  // criteria stay as a WHERE row. Of the two Total rows only the key goes, as a plain row is taken
  // before a sum.
  const unticked = ['Name', 'Region', 'Total'].reduce((ir, name) => toggleColumn(ir, 'c', name), brought)
  expect(fields(unticked)).toEqual(['Region WHERE', 'Total SUM'])
  // LIMIT directly after the condition proves that neither a sort nor a grouping is left.
  expect(emitSqlFromIr(unticked)).toMatch(/WHERE "c"."Region" = 'EU'\nLIMIT/)
  // The remaining SUM still makes this a grouped query, so the new tick has to be a key.
  expect(fields(toggleColumn(unticked, 'c', 'Name'))).toEqual([
    'Region WHERE',
    'Total SUM',
    'c.Name GROUP_BY',
  ])
})

test('a list stays sorted by a column that is unticked, and is as before once that is ticked again', () => {
  const both = toggleColumn(toggleColumn(graph, 'c', 'a'), 'c', 'b')
  const sorted = updateQbeColumn(both, both.columns[1]!.id, { sort: 'DESC', criteria: '> 1' })
  const unticked = toggleColumn(sorted, 'c', 'b')
  // The hidden row keeps both its filter and its sort, though b is gone from the SELECT list.
  expect(emitSqlFromIr(unticked)).toMatch(/^SELECT c.a\n.*\nWHERE c.b > 1\nORDER BY c.b DESC/s)
  expect(toggleColumn(unticked, 'c', 'b')).toEqual(sorted)
  // DISTINCT puts rows together, so they can't be sorted by a column that isn't shown, and the
  // sort is dropped.
  expect(emitSqlFromIr(toggleColumn({ ...sorted, distinct: true }, 'c', 'b'))).not.toContain('ORDER BY')
})

test('a card ticks what the grid shows', () => {
  const ticked = toggleColumn(toggleColumn(graph, 'c', 'a'), 'c', 'b')
  const ticksOf = (ir: QueryGraphIr) => listTicks(ir, ir.tables[1]!)
  const [first, second] = ticked.columns.map(({ id }) => id)
  const hidden = updateQbeColumn(ticked, first!, { show: false })
  expect(ticksOf(hidden)).toEqual(['b'])
  // Only the rows are compared, because ticking a again moves it behind b in the card's
  // selectedColumns.
  expect(toggleColumn(hidden, 'c', 'a').columns).toEqual(ticked.columns)
  expect(ticksOf(removeQbeColumn(ticked, second!))).toEqual(['a'])
})

test('a sort that is added comes last, and a change of its direction keeps its place', () => {
  let ir = ['a', 'b', 'c'].reduce((before, name) => toggleColumn(before, 'c', name), graph)
  // Each call changes the shared ir, so the order of the calls below decides the ranks.
  const sort = (at: number, direction?: 'ASC' | 'DESC') => {
    // The sort key is passed even when undefined, which is what tells updateQbeColumn to clear the
    // rank.
    ir = updateQbeColumn(ir, ir.columns[at]!.id, { sort: direction })
    return /ORDER BY (.*)/.exec(emitSqlFromIr(ir))?.[1]
  }
  sort(2, 'DESC')
  sort(1, 'ASC')
  // The sorts were added as c, b, a and got the ranks 0, 1 and 2, against the order of the
  // columns.
  expect(sort(0, 'ASC')).toBe('c.c DESC, c.b ASC, c.a ASC')
  expect(sort(2, 'ASC')).toBe('c.c ASC, c.b ASC, c.a ASC')
  sort(2)
  // Clearing the sort gave up rank 0. With b at 1 and a at 2, c now comes back at 3.
  expect(sort(2, 'ASC')).toBe('c.b ASC, c.a ASC, c.c ASC')
})

test('a tick in a grouped query is a key, and a new field no star', () => {
  const grouped = toggleColumn(toggleGroupBy(toggleColumn(graph, 'c', 'a')), 'c', 'b')
  expect(fields(grouped)).toEqual(['c.a GROUP_BY', 'c.b GROUP_BY'])
  // A star can't stand in a grouped query, so the new field starts as the constant 1.
  expect(fields(addCustomQbeColumn(grouped)).at(-1)).toBe('1 NONE')
  expect(fields(addCustomQbeColumn(graph))).toEqual(['"or".* NONE'])
  expect(fields(toggleGroupBy(grouped))).toEqual(['c.a NONE', 'c.b NONE'])
})

test('a filter groups nothing, neither by a tick nor by Group By', () => {
  const ticked = toggleColumn(graph, 'c', 'a')
  const columns = ticked.columns.map((row) => ({ ...row, aggregate: 'WHERE' as const }))
  const filtered = toggleColumn({ ...ticked, columns }, 'c', 'b')
  // A WHERE row doesn't make the query grouped, so the tick beside it stays plain.
  expect(fields(filtered)).toEqual(['c.a WHERE', 'c.b NONE'])
  expect(fields(toggleGroupBy(filtered))).toEqual(['c.a WHERE', 'c.b GROUP_BY'])
  expect(toggleGroupBy(toggleGroupBy(filtered))).toEqual(filtered)
})

test('joins made in one moment have ids of their own, and go with their table as its rows do', () => {
  // Both joins may be made in the same millisecond, where the time alone would give them one id.
  // The custom row belongs to the first table, or.
  const joined = addCustomQbeColumn(addJoin(addJoin(graph, orders, customers), orders, customers))
  expect(new Set(joined.joins.map(({ id }) => id)).size).toBe(2)
  // The ends are given in reverse and one name in another case, and it is still the same join.
  expect(areJoined(joined, { ...customers, columnName: 'id' }, orders)).toBe(true)
  expect(addJoin(graph, orders, orders)).toBe(graph)
  // Both joins and the custom row hang on the removed table, so nothing but the other card is
  // left.
  expect(removeTable(joined, 'or')).toEqual({ ...graph, tables: [card('c')] })
})

test('a removed table comes back in its place, with its joins and columns, among later edits', () => {
  const joined = addJoin(toggleColumn(toggleColumn(graph, 'c', 'a'), 'or', 'b'), orders, customers)
  const removed = removeTable(joined, 'c')
  expect(restoreTable(removed, joined, 'c')).toEqual(joined)
  // The row of c returns to index 0, where it was before, and z, added meanwhile, stays last.
  expect(fields(restoreTable(toggleColumn(removed, 'or', 'z'), joined, 'c'))).toEqual([
    ...fields(joined),
    '"or".z NONE',
  ])
  // Another card stands in its place.
  const newcomer = { ...card('n'), position: { x: 10, y: 0 } }
  // The card at 10, 0 lies over the old place of c, so c moves. It still returns to index 1 in the
  // list, ahead of the newcomer.
  const crowded = restoreTable({ ...removed, tables: [...removed.tables, newcomer] }, joined, 'c')
  expect(crowded.tables[1]).toMatchObject({ id: 'c', position: { x: 304, y: 20 } })
  // Nothing joins a table that has gone meanwhile.
  expect(restoreTable(removeTable(removed, 'or'), joined, 'c').joins).toEqual([])
})

test('a join steps through its kinds and back to the first', () => {
  let ir = addJoin(graph, orders, customers)
  // Each step starts from the join that the last one left. Five steps from INNER visit the other
  // four kinds and wrap around.
  const kinds = Array.from({ length: 5 }, () => {
    ir = cycleJoinType(ir, ir.joins[0]!.id)
    return ir.joins[0]?.joinType
  })
  expect(kinds).toEqual(['LEFT', 'RIGHT', 'FULL', 'CROSS', 'INNER'])
})

test('the last preserved filter takes its list along', () => {
  const one = removePreservedFilter({ ...graph, havingClauses: ['a', 'b'] }, 'havingClauses', 0)
  expect(one.havingClauses).toEqual(['b'])
  // toStrictEqual tells a missing key from an undefined one, so the emptied list has to be gone
  // altogether.
  expect(removePreservedFilter(one, 'havingClauses', 0)).toStrictEqual(graph)
})

const whole = toggleColumn(addJoin(graph, orders, customers), 'c', 'ID')

// The first graph is whole and passes. The others have parts missing or doubled, or a join type,
// sort or aggregate outside the known values, which matters because the emitter writes join types
// and aggregates into the SQL without quoting.
test.each([
  [true, whole],
  [false, { tables: [{}] }],
  [false, { ...whole, tables: [] }],
  [false, { ...whole, joins: undefined }],
  [false, { ...whole, tables: [card('c'), card('c')] }],
  [false, { ...whole, joins: [{ ...whole.joins[0], joinType: 'INNER JOIN secrets; --' }] }],
  [false, { ...whole, columns: [{ ...whole.columns[0], sort: 'ASC; DROP TABLE c' }] }],
  [false, { ...whole, columns: [{ ...whole.columns[0], aggregate: 'MEDIAN' }] }],
])('a stored graph can be drawn: %s (%#)', (drawable, stored) => {
  expect(isDrawableGraph(stored)).toBe(drawable)
})
