/*
 * Takes each case along the whole path from a fetched value to the text in a cell.
 * describeSourceColumns judges the column from its name, type and values, readSourceValue turns
 * each value into a scalar by that description, and formatCellScalar shows it in the inferred
 * format.
 */
import { expect, test } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { formatCellScalar } from './formatCellScalar'
import { describeSourceColumns } from './sourceColumns'
import { readSourceValue } from './sourceValues'

test.each<[string, string, CellValue[], string[]]>([
  ['decimal(8,2)', 'nightly_rate', [279.67, 95], ['279.67', '95.00']],
  ['numeric', 'DailyGeneration', [82_869.85, 100], ['82,869.85', '100.00']],
  ['decimal(5,2)', 'margin_pct', [0.125, 0.5], ['12.5%', '50.0%']],
  ['decimal(5,2)', 'margin_pct', [12.5, 50], ['12.50', '50.00']],
  ['int', 'customer_id', [7001, 7002], ['7001', '7002']],
  ['integer', 'quantity', [7001, 3], ['7,001', '3']],
  ['money', 'fee', ['-$1,234.50', '$2.00'], ['-$1,234.50', '$2.00']],
  ['datetime2', 'made', ['2024-01-05 10:00:00'], ['2024-01-05']],
  ['numeric', 'Unit_Price', [1234.5, 7.25], ['$1,234.50', '$7.25']],
  ['double', 'Betrag', [1234.5, 7.25], ['1,234.50', '7.25']],
  ['varchar', 'amount', ['1,234.50', '7.25', null], ['$1,234.50', '$7.25', '']],
  ['text', 'betrag', ['1.234,50 €', '7,25 €'], ['1,234.50', '7.25']],
  ['text', 'day', ['13/03/2024', '01/04/2024'], ['2024-03-13', '2024-04-01']],
  ['text', 'met', ['13/03/2024 10:30', '01/04/2024 9:00'], ['2024-03-13 10:30:00', '2024-04-01 09:00:00']],
  ['text', 'met', ['2024-03-13 10:30'], ['2024-03-13 10:30']],
  ['text', 'zip', ['01234', '56789'], ['01234', '56789']],
  ['varchar', 'customer_code', ['1001', '1002'], ['1001', '1002']],
  ['text', 'note', ['1,234.50', 'none'], ['1,234.50', 'none']],
])('a %s column named %s with %j shows %j', (dataType, name, values, shown) => {
  const rows = values.map((value) => ({ [name]: value }))
  const [column] = describeSourceColumns([{ name, dataType }], rows)
  const format = { numberFormat: column?.inferredFormat }
  // Without a described column this compares undefined with the texts, so the case fails.
  expect(column && values.map((value) => formatCellScalar(readSourceValue(value, column), format))).toEqual(
    shown,
  )
})
