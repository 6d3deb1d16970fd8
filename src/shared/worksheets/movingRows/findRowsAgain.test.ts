/*
 * Runs findRowsAgain over a table of small sources, each given before and after a refresh, and
 * checks where every old row ends up. A case's raw rows are turned into column accessors that
 * hydrate values on demand, as the function reads by column and side. The expected list is indexed
 * by old row and holds the new row's index, or undefined where no match is certain.
 */
import { expect, test } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { hydrateDbValueToScalar } from '@/shared/worksheets/sourceValues'
import { findRowsAgain } from './findRowsAgain'

type Rows = CellValue[][]

// Each case holds the end of the test's title, column names, old rows, new rows, expected places
// and, optionally, the key. In the first, Ada's row isn't taken for Cid's although region and
// amount agree, while Bob's is found at 1 although 8 became 7. A lone row of figures matches by
// position: no naming columns are needed to tell one row apart, so 3 and 4 still give [0].
test.each<[string, string[], Rows, Rows, (number | undefined)[], string[]?]>([
  [
    'another customer comes to lead',
    ['region', 'customer', 'amount'],
    [
      ['S', 'Ada', 9],
      ['N', 'Bob', 8],
    ],
    [
      ['S', 'Cid', 9],
      ['N', 'Bob', 7],
    ],
    [undefined, 1],
  ],
  [
    'ranks and figures change',
    ['rank', 'customer', 'amount'],
    [
      [1, 'Ada', 9],
      [2, 'Bob', 8],
    ],
    [
      [1, 'Bob', 9],
      [2, 'Ada', 8],
    ],
    [1, 0],
  ],
  [
    'a date before the name changes',
    ['last_visit', 'customer'],
    [
      ['2024-05-01', 'Ada'],
      ['2024-05-02', 'Bob'],
    ],
    [
      ['2024-05-02', 'Bob'],
      ['2024-05-03', 'Ada'],
    ],
    [1, 0],
  ],
  [
    'only dates tell equal names apart',
    ['day', 'customer', 'total'],
    [
      ['2024-05-01', 'Ada', 9],
      ['2024-05-02', 'Ada', 8],
    ],
    [
      ['2024-05-02', 'Ada', 9],
      ['2024-05-01', 'Ada', 7],
    ],
    [1, 0],
  ],
  [
    'a column is named like a key',
    ['status', 'order_id'],
    [
      ['open', 7],
      ['paid', 8],
    ],
    [
      ['open', 8],
      ['paid', 7],
    ],
    [1, 0],
  ],
  [
    'only codes stay as they are',
    ['rank', 'Order No', 'status'],
    [
      [1, 11182, 'open'],
      [2, 11187, 'paid'],
    ],
    [
      [1, 11187, 'open'],
      [2, 11182, 'paid'],
    ],
    [1, 0],
  ],
  [
    'one code beside the names is corrected, and two change places',
    ['name', 'Postal Code', 'amount'],
    [
      ['Ada', '10115', 9],
      ['Bob', '20095', 8],
      ['Cid', '30159', 7],
    ],
    [
      ['Bob', '10115', 8],
      ['Ada', '20095', 9],
      ['Cid', '30161', 7],
    ],
    [1, 0, 2],
  ],
  [
    'versions go on',
    ['version', 'product'],
    [
      [11, 'Tea'],
      [12, 'Ink'],
    ],
    [
      [12, 'Tea'],
      [13, 'Ink'],
    ],
    [0, 1],
  ],
  [
    'only names stay as they are in a longer list',
    ['status', 'customer'],
    Array.from({ length: 13 }, (_, row) => [row % 2 ? 'open' : 'paid', `customer ${'abcdefghijklm'[row]}`]),
    Array.from({ length: 13 }, (_, row) => ['paid', `customer ${'mlkjihgfedcba'[row]}`]),
    Array.from({ length: 13 }, (_, row) => 12 - row),
  ],
  [
    'such a column holds a value twice',
    ['customer_id', 'item'],
    [
      [7, 'pen'],
      [8, 'ink'],
    ],
    [
      [7, 'ink'],
      [7, 'pen'],
    ],
    [1, 0],
  ],
  [
    'there are figures alone',
    ['rank', 'amount'],
    [
      [1, 3],
      [2, 2],
    ],
    [
      [1, 4],
      [2, 2],
    ],
    [undefined, 1],
  ],
  ['the only row has new figures', ['count'], [[3]], [[4]], [0]],
  [
    'the table has a key',
    ['code', 'name'],
    [
      ['a', 'Ada'],
      ['b', 'Bob'],
    ],
    [
      ['b', 'Ada'],
      ['a', 'Bob'],
    ],
    [1, 0],
    ['code'],
  ],
])(
  'a row is found again for certain or not at all when %s',
  (_, names, before, after, expected, key = []) => {
    // The position of a name is also the index into each row, so names and cells must keep the
    // same order.
    const columns = names.map((name, col) => ({
      name,
      before: (row: number) => hydrateDbValueToScalar(before[row]?.[col]),
      after: (row: number) => hydrateDbValueToScalar(after[row]?.[col]),
    }))
    // With present equal to the old row count, all old rows take part in choosing the columns that
    // identify a row.
    const counts = { before: before.length, after: after.length, present: before.length }
    // Without a key, the identifying columns are worked out from names and values. No row is
    // important, so identical rows would be matched in their order.
    expect(findRowsAgain({ ...counts, columns, key, isImportant: () => false })).toEqual(expected)
  },
)
