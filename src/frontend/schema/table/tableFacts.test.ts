/*
 * Checks how byte counts are written and which foreign key columns are reported as lacking an
 * index. The index cases build only the parts of a table that the function reads.
 */
import { expect, test } from 'vitest'
import { formatBytes } from '@/shared/counts'
import type { CatalogTable } from '@/shared/data/schemaCatalog'
import { findUnindexedFkColumns } from './findUnindexedFkColumns'

// The unit is chosen before rounding, so one byte less than a megabyte reads 1024.0 KB. Megabytes
// are the largest unit here: 5 GB stay 5120.0 MB.
test.each([
  [undefined, '—'],
  [0, '0 B'],
  [1023, '1023 B'],
  [1280, '1.3 KB'],
  [1024 ** 2 - 1, '1024.0 KB'],
  [1024 ** 2, '1.0 MB'],
  [5 * 1024 ** 3, '5120.0 MB'],
])('%s bytes are shown as %s', (bytes, text) => {
  expect(formatBytes(bytes)).toBe(text)
})

/**
 * All keys refer to the same column of one table, so no two of them count as parts of one key
 * unless a test changes their targets.
 */
const tableWith = (
  foreignKeys: string[],
  indexes: string[][],
  primaryKey: string[] = [],
): Pick<CatalogTable, 'columns' | 'foreignKeys' | 'indexes'> => ({
  columns: primaryKey.map((name, place) => ({
    name,
    dataType: 'INTEGER',
    nullable: false,
    isPrimaryKey: true,
    isForeignKey: false,
    ordinalPosition: place + 1,
  })),
  foreignKeys: foreignKeys.map((column) => ({
    name: 'fk',
    column,
    referencedSchema: '',
    referencedTable: 'Other',
    referencedColumn: 'id',
  })),
  indexes: indexes.map((columns) => ({ name: 'ix', columns, isUnique: false, isPrimary: false })),
})

test.each([
  ['a leading index covers it, in any case', ['CustomerID'], [['customerid', 'b']], []],
  ['the second place in an index does not', ['b'], [['a', 'b']], ['b']],
  ['an index over an expression covers nothing', ['a'], [[]], ['a']],
  ['each column once, as it is written first', ['Region', 'REGION', 'a'], [], ['Region', 'a']],
])('a foreign key without an index: %s', (_, foreignKeys, indexes, expected) => {
  expect(findUnindexedFkColumns(tableWith(foreignKeys, indexes))).toEqual(expected)
})

// Partners of a key are skipped when looking for the first column of an index. In the second case
// "line" skips "no" but meets "x", so it is unindexed. In the third both refer to "id" and are no
// partners, so "no" stands in the way.
test.each([
  [['no', 'line'], ['LINE', 'no', 'x'], []],
  [['no', 'line'], ['no', 'x', 'line'], ['line']],
  // Two keys to the same table.
  [['id', 'id'], ['no', 'line'], ['line']],
])('keys to %j with an index over %j: %j is unindexed', (targets, index, expected) => {
  const table = tableWith(['no', 'line'], [index])
  const foreignKeys = table.foreignKeys.map((key, at) => ({ ...key, referencedColumn: targets[at] ?? '' }))
  expect(findUnindexedFkColumns({ ...table, foreignKeys })).toEqual(expected)
})

test('a foreign key that is the whole primary key needs no index of its own, a part of it may', () => {
  expect(findUnindexedFkColumns(tableWith(['a'], [], ['A']))).toEqual([])
  // With two primary key columns neither is exempt, and the index begins with "b".
  expect(findUnindexedFkColumns(tableWith(['a'], [['b', 'a']], ['a', 'b']))).toEqual(['a'])
})
