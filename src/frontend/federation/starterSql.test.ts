/*
 * Checks how the starter SQL picks its join, by comparing the end of the text it writes.
 */
import { expect, test } from 'vitest'
import { catalogWith } from '@/shared/data/testing/testCatalog'
import { writeStarterSql } from './starterSql'

const tableOf = (alias: string, ...names: string[]) => ({ alias, columns: names.map((name) => ({ name })) })

// In order: a lone source gets no join; `Region` matches `region` despite the case, and the third
// source is left out of the join; with no shared name the first columns are paired, quotes
// doubled; `customer_id` finds the key of customers.
test.each([
  [[tableOf('t', 'x')], 'FROM "t";\n'],
  [
    [tableOf('t', 'x', 'Region'), tableOf('u', 'region'), tableOf('v', 'x')],
    '"u" AS b\n  ON a."Region" = b."Region";\n',
  ],
  [[tableOf('t', 'x"y'), tableOf('u', 'z')], 'matching key columns\n  ON a."x""y" = b."z";\n'],
  [[tableOf('orders', 'id', 'customer_id'), tableOf('customers', 'id')], '  ON b."id" = a."customer_id";\n'],
])(
  'the starter joins on a key, or else on the first name that two sources share (%#)',
  (sources, expected) => {
    // Only a column called `id` counts as primary key, and no foreign keys are declared, so the
    // last case has to be matched by name.
    const tables = sources.map(({ alias, columns }) => ({
      schema: 'main',
      name: alias,
      fullName: alias,
      kind: 'table' as const,
      columns: columns.map(({ name }, index) => ({
        name,
        dataType: 'BIGINT',
        nullable: true,
        isPrimaryKey: name === 'id',
        isForeignKey: false,
        ordinalPosition: index + 1,
      })),
      indexes: [],
      foreignKeys: [],
    }))
    expect(writeStarterSql(sources, catalogWith({ tables, dialect: 'duckdb' }))).toContain(expected)
  },
)
