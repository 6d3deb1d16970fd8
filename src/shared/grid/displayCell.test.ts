import { expect, test } from 'vitest'
import type { CellValue } from '@/shared/data/cellValue'
import { displayCell } from './displayCell'

test.each<[CellValue | undefined, string, string, string]>([
  [undefined, 'name', 'text', 'null'],
  [true, 'status', 'text', 'pill: true'],
  ['In Progress', 'state', 'text', 'pill: In Progress'],
  ['PAID ', 'payment_status', 'text', 'text: PAID '],
  ['  a\r\n\r\n\tb ', 'note', 'text', 'text:   a   b '],
  ['Paid', 'note', 'text', 'text: Paid'],
  [3, 'status_code', 'integer', 'number: 3'],
  ['12345.5', 'total', 'decimal(10,2)', 'number: 12,345.5'],
  ['12345.5', 'total', 'varchar(20)', 'text: 12345.5'],
  [' ', 'total', 'decimal', 'text:  '],
  [{ a: [1] }, 'data', 'json', 'text: {"a":[1]}'],
  ['x'.repeat(500), 'note', 'text', `text: ${'x'.repeat(500)}`],
  ['x'.repeat(501), 'note', 'text', `text: ${'x'.repeat(500)}…`],
])('%j in the column %s of type %s', (value, name, dataType, shown) => {
  const display = displayCell(value, { name, dataType, hasStatusPills: true })
  expect(display.kind === 'null' ? 'null' : `${display.kind}: ${display.text}`).toBe(shown)
})
