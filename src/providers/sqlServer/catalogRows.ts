import type { ForeignKeyRow, IndexRow, OfColumn, OfTable } from '@/providers/common/assembleTables'

/** What the statements of `catalogSql.ts` return. */

export interface TableRow extends OfTable {
  TABLE_TYPE: string
  /** The client gives large integers as text. */
  ROW_COUNT: number | string
}

export interface ColumnRow extends OfColumn {
  DATA_TYPE: string
  IS_NULLABLE: string
  COLUMN_DEFAULT: string | null
  CHARACTER_MAXIMUM_LENGTH: number | null
  NUMERIC_PRECISION: number | null
  NUMERIC_SCALE: number | null
  ORDINAL_POSITION: number
  IS_IDENTITY: boolean
  IS_COMPUTED: boolean
}

export interface RoutineRow {
  ROUTINE_SCHEMA: string
  ROUTINE_NAME: string
  ROUTINE_TYPE: string
  ROUTINE_DEFINITION: string | null
}

export interface TriggerRow {
  TRIGGER_SCHEMA: string
  TRIGGER_NAME: string
  DEFINITION: string | null
}

/** The rows of each statement, in their order. */
export type CatalogRows = [TableRow, ColumnRow, OfColumn, ForeignKeyRow, IndexRow, RoutineRow, TriggerRow]
