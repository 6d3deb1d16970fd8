/*
 * Builds the context menu of a table row and does its copying. Copying uses the row as it was
 * loaded, while adding and deleting go to the handlers of the table's editing state. What that
 * state allows decides which entries appear.
 */
import { Braces, Copy, Plus, Trash2 } from 'lucide-react'
import { copyLabelled } from '@/frontend/common/copyLabelled'
import { copiedText, rowAsJson } from '@/frontend/grids/results/rowText'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { RowValues } from '@/shared/data/cellValue'
import { cellReader } from '@/shared/grid/rows/cellText'
import { formatRowKeySummary, keyOfRow } from './edits/rowKey'
import type { TableEditing } from './edits/useTableEditing'
import type { TableColumn } from './tableColumns'
import type { TablePage } from './useTablePage'

export const handleCopyCellValue = (row: RowValues, { name, dataType }: TableColumn): void =>
  void copyLabelled(copiedText(cellReader(name)(row), dataType), 'cell value')

/** As it was loaded, without staged edits. */
export const copyRow = (row: RowValues, { columns }: TablePage): void =>
  void copyLabelled(rowAsJson(row, columns), 'row JSON')

interface MenuTarget {
  row: RowValues
  /** Its number in the table. */
  number: number
  /** Absent beside the cells. */
  column: TableColumn | undefined
}

/**
 * Entries that don't apply stay in the list as undefined or false, so it must not be read as
 * entries only. The heading falls back to the row's number, such as "Row 12", if there is no table
 * or its key gives no text. Delete is left out where no row can be added, but shown disabled with
 * a reason where only canEdit is false.
 */
export const rowMenu = (
  { row, number, column }: MenuTarget,
  page: TablePage,
  { canAddRow, canEdit, handleJumpToNewRow, handleRequestDeleteRow }: TableEditing,
): MenuEntries => [
  {
    kind: 'heading',
    label: (page.table && formatRowKeySummary(keyOfRow(page.table, row))) || `Row ${number}`,
  },
  column && {
    label: `Copy Cell (${column.name})`,
    icon: Copy,
    onSelect: () => handleCopyCellValue(row, column),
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
