/*
 * Checks the SQL text that query graphs turn into. The sales graph shows the whole layout and how
 * dialects differ, and small graphs with one-letter tables try joins, grid rows and criteria one
 * at a time. Those go through a helper that squeezes white space and removes backquotes and
 * semicolons, so the expected texts show structure rather than layout.
 */
import { expect, test } from 'vitest'
import { buildDefaultSalesWizardIr } from '@/shared/designer/buildDefaultSalesWizardIr'
import type { QueryGraphColumn, QueryGraphIr, QueryGraphJoin } from '@/shared/designer/queryGraphIr'
import { salesCatalog } from '@/shared/designer/testing/salesCatalog'
import { emitSqlFromIr } from './emitSqlFromIr'

/**
 * The builder gives null for an incomplete catalog, so the sample must hold all three tables.
 */
const sales = (dialect: QueryGraphIr['dialect']) => buildDefaultSalesWizardIr(salesCatalog(dialect))!

test('a statement is laid out for reading', () => {
  expect(emitSqlFromIr(sales('sqlite'))).toBe(`SELECT c.CompanyName,
  c.Region,
  SUM(oi.Quantity * oi.UnitPrice) AS "TotalRevenue",
  COUNT(DISTINCT o.OrderID) AS "OrderCount"
FROM "main"."Customers" AS "c"
INNER JOIN "main"."Orders" AS "o"
  ON "c"."CustomerID" = "o"."CustomerID"
INNER JOIN "main"."OrderItems" AS "oi"
  ON "o"."OrderID" = "oi"."OrderID"
WHERE o.Status = 'Fulfilled'
  AND o.OrderDate >= '2026-01-01'
GROUP BY c.CompanyName, c.Region
ORDER BY "TotalRevenue" DESC
LIMIT 5000;`)
})

test('each dialect has its own quotes, aliases and limit', () => {
  // The graph was built for SQLite and is written for another target. Names that the emitter
  // quotes get brackets, but c.CompanyName was fixed in the graph's row and stays as it is.
  expect(emitSqlFromIr(sales('sqlite'), 'sqlserver')).toMatch(
    /^SELECT TOP 5000 c\.CompanyName,.*FROM \[main\]\.\[Customers\] AS \[c\].*\[TotalRevenue\] DESC;$/s,
  )
  // Oracle takes no AS before a table's alias and has FETCH FIRST in place of LIMIT.
  expect(emitSqlFromIr(sales('oracle'))).toMatch(
    /^SELECT "c"\."CompanyName",.*FROM "main"\."Customers" "c"\n.*\nFETCH FIRST 5000 ROWS ONLY;$/s,
  )
})

test('Oracle limits no rows with two columns of one name, so the second gets another', () => {
  const ir = sales('oracle')
  const columns = ir.tables.slice(0, 2).map(({ id }) => ({
    id,
    tableId: id,
    expression: 'CustomerID',
    aggregate: 'NONE' as const,
    show: true,
  }))
  const drawn = (limit: number) => emitSqlFromIr({ ...ir, columns, limit })
  expect(drawn(10)).toContain('"o"."CustomerID" AS "CustomerID_2"')
  // A negative limit means no limit, and then the two equal names may stand.
  expect(drawn(-1)).not.toContain(' AS ')
})

test('Oracle’s star is written out where it stands for two columns of one name', () => {
  const { tables } = salesCatalog('oracle')
  const known = tables.map(({ columns, ...table }) => ({
    ...table,
    columns: columns.map(({ name }) => name),
  }))
  // With no grid rows here and no ticked columns on the cards below, the statement falls back to a
  // star.
  const base = { ...sales('oracle'), columns: [], limit: 10 }
  const cards = base.tables.map((table) => ({ ...table, selectedColumns: [] }))
  const draw = (count: number, columns: QueryGraphColumn[] = [], given = known) =>
    emitSqlFromIr({ ...base, tables: cards.slice(0, count), columns }, 'oracle', given)
  // Only the second CustomerID is renamed. Status, which has no double, keeps its plain form.
  const written = /^SELECT "c"\."CustomerID",\n.*"o"\."CustomerID" AS "CustomerID_2",\n.*"o"\."Status"\nFROM/s
  expect(draw(2)).toMatch(written)
  expect(draw(2, [row('*', { tableId: undefined })])).toMatch(written)
  expect(
    draw(
      2,
      cards.slice(0, 2).map(({ id }) => row('*', { tableId: id })),
    ),
  ).toMatch(written)
  // One table has no two columns of one name, so the star can stay.
  expect(draw(1)).toMatch(/^SELECT \*\n/)
  // With one table's columns unknown, the star can't be written out without losing some, so it
  // stays whole.
  expect(draw(2, [], known.slice(1))).toMatch(/^SELECT \*\n/)
})

const card = (id: string) => ({
  id,
  schema: '',
  name: id,
  alias: id,
  position: { x: 0, y: 0 },
  selectedColumns: [],
})
/**
 * The two letters are the source and the target: "ba" runs from b to a, on column k at both ends.
 */
const join = (ends: string, more: Partial<QueryGraphJoin> = {}): QueryGraphJoin => ({
  id: ends,
  sourceTableId: ends.charAt(0),
  sourceColumn: 'k',
  targetTableId: ends.charAt(1),
  targetColumn: 'k',
  joinType: 'INNER',
  ...more,
})
const row = (expression: string, more: Partial<QueryGraphColumn> = {}): QueryGraphColumn => ({
  id: expression,
  tableId: 'a',
  expression,
  aggregate: 'NONE',
  show: true,
  ...more,
})

/** On one line and without quotes. */
const emit = (tables: string, more: Partial<QueryGraphIr>) =>
  emitSqlFromIr({
    dialect: 'mysql',
    tables: [...tables].map(card),
    joins: [],
    columns: [],
    visualSync: 'active',
    ...more,
  })
    .replace(/\s+/g, ' ')
    .replace(/[`;]/g, '')

// The first card opens FROM, so a LEFT join from b to a has to be turned into a RIGHT JOIN of b. A
// card that no join links to the earlier ones comes in by CROSS JOIN. Joins to an unknown card, or
// from a card to itself, are passed over. A CROSS join drops its extra conditions and gives way to
// a join with columns. In "abc" the third join adds its conditions to c, with brackets around the
// OR.
test.each<[string, QueryGraphJoin[], string]>([
  ['ab', [join('ba', { joinType: 'LEFT' })], 'a RIGHT JOIN b ON b.k = a.k'],
  ['ab', [join('ab', { joinType: 'FULL' })], 'a FULL OUTER JOIN b ON a.k = b.k'],
  ['abc', [join('bc')], 'a CROSS JOIN b INNER JOIN c ON b.k = c.k'],
  ['ab', [join('ax'), join('aa')], 'a CROSS JOIN b'],
  ['ab', [join('ab', { joinType: 'CROSS', extraOnConditions: ['x'] })], 'a CROSS JOIN b'],
  ['ab', [join('ab', { joinType: 'CROSS' }), join('ba')], 'a INNER JOIN b ON b.k = a.k'],
  [
    'abc',
    [join('ab'), join('bc'), join('ac', { extraOnConditions: ['x OR y'] })],
    'a INNER JOIN b ON a.k = b.k INNER JOIN c ON b.k = c.k AND a.k = c.k AND (x OR y)',
  ],
])('joins are placed (%#)', (tables, joins, from) => {
  expect(emit(tables, { joins })).toBe(`SELECT * FROM ${from}`)
})

// A limit of 12.9 is cut to 12, 0 is a real limit and -1 is none. "Order Date" is taken for one
// column and gets its table, while "x - y" is left as an expression. Once a row aggregates, even
// by a max(x) typed by hand, the plain columns beside it become grouping keys, but constants such
// as 'all' don't. Criteria on a SUM go to HAVING, and a bare 5 there means "= 5".
test.each<[Partial<QueryGraphIr>, string]>([
  [{ tables: [], columns: [row('x')] }, ''],
  [{ distinct: true, limit: 12.9 }, 'SELECT DISTINCT * FROM a LIMIT 12'],
  [{ limit: 0 }, 'SELECT * FROM a LIMIT 0'],
  [{ limit: -1, tables: [{ ...card('a'), selectedColumns: ['x'] }] }, 'SELECT a.x FROM a'],
  [{ columns: [row('*'), row('Order Date'), row('x - y')] }, 'SELECT a.*, a.Order Date, x - y FROM a'],
  [{ columns: [row('x'), row('a.*', { aggregate: 'COUNT' })] }, 'SELECT a.x, COUNT(*) FROM a GROUP BY a.x'],
  [{ columns: [row('x'), row('1'), row('a.`Total (net)`')] }, 'SELECT a.x, 1, a.Total (net) FROM a'],
  [{ columns: [row("'all'"), row('max(x)'), row('y')] }, "SELECT 'all', max(x), a.y FROM a GROUP BY a.y"],
  [
    {
      columns: [
        row('x', { aggregate: 'GROUP_BY', show: false }),
        row('y', { aggregate: 'SUM', criteria: '5' }),
      ],
    },
    'SELECT SUM(a.y) FROM a GROUP BY a.x HAVING SUM(a.y) = 5',
  ],
  [
    {
      columns: [
        row('x', { aggregate: 'SUM' }),
        row('y', { aggregate: 'GROUP_BY' }),
        row('1', { aggregate: 'GROUP_BY' }),
        row('2', { aggregate: 'GROUP_BY', show: false }),
        row('3', { aggregate: 'GROUP_BY', show: false, sort: 'ASC' }),
      ],
    },
    'SELECT SUM(a.x), a.y, 1 FROM a GROUP BY a.y, 2 ORDER BY 3 ASC',
  ],
  [
    { columns: [row('x', { aggregate: 'WHERE', alias: 'n', criteria: 'not in (1)', sort: 'ASC' })] },
    'SELECT * FROM a WHERE a.x not in (1) ORDER BY a.x ASC',
  ],
  [
    { columns: [row('x', { sort: 'ASC', sortOrder: 5 }), row('y', { alias: 'n', sort: 'DESC' })] },
    'SELECT a.x, a.y AS n FROM a ORDER BY n DESC, a.x ASC',
  ],
  [
    { columns: [row('x'), row('y', { alias: 'X', sort: 'ASC' }), row('z', { alias: 'n', sort: 'DESC' })] },
    'SELECT a.x, a.y AS X, a.z AS n FROM a ORDER BY a.y ASC, n DESC',
  ],
  [{ extraWhereClauses: ['x OR y', ' '] }, 'SELECT * FROM a WHERE x OR y'],
  [
    { extraWhereClauses: ["(x or y = ')')", '(x) OR (y)'] },
    "SELECT * FROM a WHERE (x or y = ')') AND ((x) OR (y))",
  ],
])('rows become clauses (%#)', (graph, sql) => {
  // The last cases turn on names and brackets. A row without a sortOrder sorts before one with 5.
  // The alias "X" would be confused with column x, so a.y is sorted by its expression. A lone OR
  // needs no brackets, but beside another condition it does. "(x) OR (y)" gets them although it
  // starts and ends with one, and the bracket inside the quotes of the other clause closes
  // nothing.
  expect(emit('a', graph)).toBe(sql)
})

// Unquoted, 2025-06-01 would be the number 2018. A month alone stands for its first day. 2025-13
// is no month and stays as typed, as does a day inside quotes.
test.each([
  ['2025-06-01', "= '2025-06-01'"],
  ['>= 2025-06-01 08:30', ">= '2025-06-01 08:30'"],
  ['between 2025-06-01 and 2025-06-30', "between '2025-06-01' and '2025-06-30'"],
  ["in ('2025-06-01', 2025-07-01)", "in ('2025-06-01', '2025-07-01')"],
  ["<> 'it''s 2025-06-01'", "<> 'it''s 2025-06-01'"],
  ['> 2025-1-1', "> '2025-01-01'"],
  ['>= 2025-06', ">= '2025-06-01'"],
  ['> 2025-13', '> 2025-13'],
])('a day in the criteria "%s" is a day, not a subtraction', (criteria, written) => {
  expect(emit('a', { columns: [row('x', { criteria })] })).toBe(`SELECT a.x FROM a WHERE a.x ${written}`)
})

// An "or" splits the criteria only outside quotes and brackets, and the "and" of a BETWEEN belongs
// to its range. Each part without an operator gets "=", so -9 becomes a.x = -9. When a part names
// a column itself, the text after the first operator is left alone.
test.each([
  ["'Germany' or 'France'", "a.x = 'Germany' or a.x = 'France'"],
  ['1.98 OR 3.96', 'a.x = 1.98 OR a.x = 3.96'],
  ['> 5 and < 10', 'a.x > 5 and a.x < 10'],
  ['between 1 and 5 or -9 or is null', 'a.x between 1 and 5 or a.x = -9 or a.x is null'],
  ["like 'A or B' or @name", "a.x like 'A or B' or a.x = @name"],
  ['in (1, 2) or in (select 5 or 6)', 'a.x in (1, 2) or a.x in (select 5 or 6)'],
  // A condition of its own stays as it is.
  ["= 'A' OR a.y = 'B' OR active", "a.x = 'A' OR a.y = 'B' OR active"],
])('the criteria "%s" asks for each of its values', (criteria, written) => {
  expect(emit('a', { columns: [row('x', { criteria })] })).toBe(`SELECT a.x FROM a WHERE ${written}`)
})

test('a day is one that SQL Server reads the same for every login', () => {
  const columns = [row('x', { criteria: '>= 2025-06-01 or 2024-1-1' })]
  // SQL Server reads a quoted day compared with a datetime by the login's date format, where
  // 2025-06-01 can mean 6 January. The cast to date rules that out.
  const written = / >= CAST\('2025-06-01' AS date\) or .* = CAST\('2024-01-01' AS date\)$/
  expect(emit('a', { dialect: 'tsql', columns })).toMatch(written)
})
