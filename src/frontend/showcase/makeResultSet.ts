import type { CellValue } from '@/shared/data/cellValue'
import type { ResultColumn, ResultSet } from '@/shared/data/queryResult'

interface Kind {
  name: string
  dataType: string
  valueAt: (row: number) => CellValue
}

const cities = ['Bergen', 'Graz', 'Lyon', 'Porto', 'Turku', 'Utrecht', 'Zadar']
const statuses = ['Paid', 'Shipped', 'Pending', 'Cancelled']
/** Looks shuffled and is the same each time. */
const scatter = (row: number, below: number) => (row * 7919 + 31) % below

const kinds: Kind[] = [
  { name: 'id', dataType: 'integer', valueAt: (row) => row + 1 },
  { name: 'customer', dataType: 'text', valueAt: (row) => `Customer ${scatter(row, 5000)}` },
  { name: 'amount', dataType: 'decimal(10,2)', valueAt: (row) => scatter(row, 1_000_003) / 100 },
  { name: 'status', dataType: 'text', valueAt: (row) => statuses[scatter(row, statuses.length)] ?? null },
  { name: 'quantity', dataType: 'integer', valueAt: (row) => scatter(row, 2000) },
  { name: 'city', dataType: 'text', valueAt: (row) => cities[scatter(row, cities.length)] ?? null },
  { name: 'is_gift', dataType: 'boolean', valueAt: (row) => row % 3 === 0 },
  {
    name: 'ordered_at',
    dataType: 'timestamp',
    valueAt: (row) => new Date(1.7e12 + scatter(row, 1e8) * 1000).toISOString(),
  },
  {
    name: 'note',
    dataType: 'text',
    valueAt: (row) => (row % 4 === 0 ? 'Leave it at the door,\nplease' : null),
  },
]

/** A result of any size with all kinds of values. */
export const makeResultSet = (rowCount: number, columnCount: number): ResultSet => {
  const rounds = Array.from({ length: Math.ceil(columnCount / kinds.length) }, (_, round) =>
    kinds.map((kind) => ({ ...kind, name: round === 0 ? kind.name : `${kind.name}_${round + 1}` })),
  )
  const all = rounds.flat().slice(0, columnCount)
  const columns: ResultColumn[] = all.map(({ name, dataType }) => ({ name, dataType, nullable: true }))
  const rows = Array.from({ length: rowCount }, (_, row) =>
    Object.fromEntries(all.map(({ name, valueAt }) => [name, valueAt(row)])),
  )
  return { columns, rows, rowCount, totalRowCountEstimate: rowCount }
}
