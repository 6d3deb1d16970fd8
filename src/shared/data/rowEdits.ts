import type { Failure, Outcome } from '@/shared/outcome'
import type { CellValue, RowValues } from './cellValue'
import type { TableRef } from './tableRef'

export interface TableEditRequest extends TableRef {
  /** In key order. */
  primaryKeyColumns: string[]
  updates: TableCellUpdate[]
  /** Asks for `storedRows`. */
  readBack?: boolean
}

interface TableCellUpdate {
  primaryKey: RowValues
  column: string
  newValue: CellValue
  oldValue: CellValue
}

export type TableEditPreview = Outcome & {
  /** One UPDATE for each edited row. */
  statements: string[]
  sqlPreview: string
}

export type TableEditResult = Outcome & {
  rowsAffected: number
  statementsExecuted: number
  sqlPreview: string
  /** The edited rows as they are now: triggers, defaults and the columns' types have their say in them. */
  storedRows?: RowValues[]
}

export interface InsertRowRequest extends TableRef {
  /** A column left out takes the table's default; null asks for NULL. */
  values: RowValues
}

export type InsertRowPreview = Outcome & {
  sqlPreview: string
  /** The columns that receive a value, in statement order. */
  columns: string[]
}

export type InsertRowResult = {
  rowsAffected: number
  sqlPreview: string
} & (
  | {
      ok: true
      /** The row as stored, or the values sent when it can't be read back. */
      insertedRow: RowValues
    }
  | (Failure & {
      /** The column that the error names, when it names one. */
      failedColumn?: string
    })
)

export interface DeleteRowRequest extends TableRef {
  primaryKeyValues: RowValues
}

export type DeleteRowPreview = Outcome & {
  sqlPreview: string
}

export type DeleteRowResult = Outcome & {
  rowsAffected: number
  sqlPreview: string
}
