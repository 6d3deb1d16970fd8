import type { CellValue, RowValues } from './cellValue'
import type { Outcome } from './outcome'

export interface TableEditRequest {
  connectionId: string
  schema: string
  tableName: string
  /** In key order. */
  primaryKeyColumns: string[]
  updates: TableCellUpdate[]
}

export interface TableCellUpdate {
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
}

export interface InsertRowRequest {
  connectionId: string
  schema: string
  tableName: string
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
  | {
      ok: false
      error: string
      /** The column that the error names, when it names one. */
      failedColumn?: string
    }
)

export interface DeleteRowRequest {
  connectionId: string
  schema: string
  tableName: string
  primaryKeyValues: RowValues
}

export type DeleteRowPreview = Outcome & {
  sqlPreview: string
}

export type DeleteRowResult = Outcome & {
  rowsAffected: number
  sqlPreview: string
}
