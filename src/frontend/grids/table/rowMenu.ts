import { Braces, Copy, Plus, Trash2 } from 'lucide-react'
import { copyLabelled } from '@/frontend/common/copyLabelled'
import { rowAsJson } from '@/frontend/grids/results/rowText'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader, formatCellRawText } from '@/shared/grid/rows/cellText'
import { formatRowKeySummary, keyOfRow } from './edits/rowKey'
import type { TableEditing } from './edits/useTableEditing'
import type { TablePage } from './useTablePage'

export const handleCopyCellValue = (row: RowValues, columnName: string): void =>
  void copyLabelled(formatCellRawText(cellReader(columnName)(row)), 'cell value')

/** As it was loaded, without staged edits. */
export const copyRow = (row: RowValues, { columns }: TablePage): void => {
  const names = columns.map(({ name }) => name)
  void copyLabelled(rowAsJson(row, names), 'row JSON')
}

interface MenuTarget {
  row: RowValues
  /** Its number in the table. */
  number: number
  /** Absent beside the cells. */
  columnName: string | undefined
}

export const rowMenu = (
  { row, number, columnName }: MenuTarget,
  page: TablePage,
  { canAddRow, canEdit, handleJumpToNewRow, handleRequestDeleteRow }: TableEditing,
): MenuEntries => [
  {
    kind: 'heading',
    label: (page.table && formatRowKeySummary(keyOfRow(page.table, row))) || `Row ${number}`,
  },
  columnName !== undefined && {
    label: `Copy Cell (${columnName})`,
    icon: Copy,
    onSelect: () => handleCopyCellValue(row, columnName),
  },
  { label: 'Copy Row (JSON)', icon: Braces, onSelect: () => copyRow(row, page) },
  { kind: 'separator' },
  canAddRow && { label: 'Add New Record', icon: Plus, onSelect: handleJumpToNewRow },
  canAddRow && {
    label: 'Delete Row…',
    icon: Trash2,
    danger: true,
    disabled: !canEdit && 'Primary key required to delete rows safely',
    onSelect: () => handleRequestDeleteRow(row),
  },
]
