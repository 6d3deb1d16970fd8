/*
 * Checks the reasons given against cell edits, new rows and deleted rows before any of them
 * reaches a database. The check for cell edits returns the reason itself, while the other two
 * return a result from which the error is taken, so undefined means accepted throughout. The last
 * tests cover near-identical column names, the precedence of the read-only refusal, and the DELETE
 * builder's own guard.
 */
import { expect, test } from 'vitest'
import { describeTestColumn } from '@/providers/testing/testColumn'
import type { RowValues } from '@/shared/data/cellValue'
import type { DeleteRowRequest, InsertRowRequest, TableEditRequest } from '@/shared/data/rowEdits'
import type { ResolvedEntries } from './columnValues'
import { resolveDeleteRowRequest } from './deleteEntries'
import { buildParameterizedDeleteSql } from './deleteStatement'
import { resolveInsertRowRequest } from './insertEntries'
import { validateTableEditRequest } from './tableEdits'

const problemOf = (resolved: ResolvedEntries) => (resolved.ok ? undefined : resolved.error)

/**
 * The key spans two columns, so a request that names only one of them must be refused.
 */
const columns = [
  describeTestColumn('Id', { isPrimaryKey: true }),
  describeTestColumn('Part', { isPrimaryKey: true }),
  describeTestColumn('Name'),
]

const orders = { connectionId: 'c', schema: '', tableName: 'Orders' }
/**
 * The key column is called constructor because every plain object inherits a property of that
 * name: a lookup that ignored this would find a value in { b: 1 } and miss that the key is
 * incomplete.
 */
const edits = (primaryKey: RowValues, change: Partial<TableEditRequest> = {}): TableEditRequest => ({
  ...orders,
  primaryKeyColumns: ['constructor', 'b'],
  updates: [{ primaryKey, column: 'x', newValue: 1, oldValue: 0 }],
  ...change,
})

// A null key value is accepted here as long as it is given, whereas a deletion refuses it.
test.each([
  [edits({ constructor: 1, b: null }), undefined],
  [edits({ b: 1 }), 'Missing primary key value for column "constructor".'],
  [edits({ constructor: 1, b: '<BLOB 16 bytes>' }), expect.stringContaining('The key column "b" is binary')],
  [
    edits(
      { constructor: 1, b: 1 },
      {
        updates: [
          { primaryKey: { constructor: 1, b: 1 }, column: 'x', newValue: '<BLOB 3 bytes>', oldValue: null },
        ],
      },
    ),
    expect.stringContaining('can\'t be copied into "x"'),
  ],
  [edits({}, { tableName: ' ' }), 'Table name is required for cell edits.'],
  [edits({}, { primaryKeyColumns: [] }), 'Inline editing requires a Primary Key on the table.'],
  [edits({}, { updates: [] }), 'No cell edits to apply.'],
])('cell edits %#: %o', (request, problem) => {
  // Some expected values are matchers such as stringContaining, which toEqual applies and toBe
  // would not.
  expect(validateTableEditRequest(request, false)).toEqual(problem)
})

const insert = (values: RowValues): InsertRowRequest => ({ ...orders, values })

// The first row shows that names are matched without regard to outer spaces and letter case, and
// that null is a value like others. A text such as <BLOB 3 bytes> only describes binary data, so
// storing it would lose the content.
test.each([
  [insert({ ' name ': 1, id: null }), undefined],
  [insert({ ' ': 1 }), 'Column name cannot be empty.'],
  [insert({ name: '<BLOB 3 bytes>' }), expect.stringContaining('can\'t be copied into "name"')],
  [insert({ colour: 1 }), 'Unknown column "colour" on target table.'],
])('a new row %#: %o', (request, problem) => {
  expect(problemOf(resolveInsertRowRequest(request, false, columns))).toEqual(problem)
})

const remove = (primaryKeyValues: RowValues): DeleteRowRequest => ({ ...orders, primaryKeyValues })

// Without known columns the given names are taken as the key, so only empty, null and binary
// values can be refused.
test.each([
  [remove({ id: 1, PART: 2 }), columns, undefined],
  [remove({ id: 1 }), columns, 'Missing primary key value for column "Part".'],
  [remove({ id: 1, part: null }), columns, 'Missing primary key value for column "Part".'],
  [remove({ id: 1, part: 1, name: 'x' }), columns, 'Column "name" is not part of the table\'s Primary Key.'],
  [
    remove({ id: 1 }),
    [describeTestColumn('Id')],
    'Deleting rows requires a Primary Key on the target table.',
  ],
  [remove({ id: '<BLOB 16 bytes>' }), undefined, expect.stringContaining('The key column "id" is binary')],
  [remove({}), undefined, 'Deleting rows requires at least one Primary Key value.'],
  [remove({ id: null }), undefined, 'Missing primary key value for column "id".'],
])('a deleted row %#: %o', (request, tableColumns, problem) => {
  expect(problemOf(resolveDeleteRowRequest(request, false, tableColumns))).toEqual(problem)
})

test('columns whose names differ only in letter case or spaces keep their own values', () => {
  const values = { no: 1, No: 2, 'no ': 3 }
  // All three are key columns, so the same values also form a complete key for the deletion.
  const twins = Object.keys(values).map((name) => describeTestColumn(name, { isPrimaryKey: true }))
  const entries = Object.entries(values).map(([column, value]) => ({ column, value }))
  // An exact match must win over a loose one: otherwise no, No and 'no ' would all land in the
  // first column. Without known columns the names pass through unchanged.
  for (const known of [twins, undefined]) {
    expect(resolveInsertRowRequest(insert(values), false, known)).toEqual({ ok: true, entries })
    expect(resolveDeleteRowRequest(remove(values), false, known)).toEqual({ ok: true, entries })
  }
})

// The cell edit and the deletion also lack their key values, so these texts prove that the
// read-only check comes first.
test('a read-only connection refuses each kind of change', () => {
  const start = 'This data source or connection is read-only; '
  expect(validateTableEditRequest(edits({}), true)).toBe(`${start}inline cell editing is disabled.`)
  expect(problemOf(resolveInsertRowRequest(insert({}), true))).toBe(`${start}inserting rows is disabled.`)
  expect(problemOf(resolveDeleteRowRequest(remove({}), true))).toBe(`${start}deleting rows is disabled.`)
})

// The builder is called directly, past the request check, since a DELETE without a condition would
// empty the table.
test('no DELETE is written without a condition', () => {
  expect(() => buildParameterizedDeleteSql('', 'Orders', [], 'sqlite')).toThrow('Refusing to build')
})
