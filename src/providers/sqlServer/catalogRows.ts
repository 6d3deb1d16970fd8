/** What the statements of `catalogSql.ts` return. */

export interface OfTable {
  TABLE_SCHEMA: string
  TABLE_NAME: string
}

export interface TableRow extends OfTable {
  TABLE_TYPE: string
  /** The client gives large integers as text. */
  ROW_COUNT: number | string
}

export interface ColumnRow extends OfTable {
  COLUMN_NAME: string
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

interface KeyColumnRow extends OfTable {
  COLUMN_NAME: string
}

export interface ForeignKeyRow extends OfTable {
  FK_NAME: string
  COLUMN_NAME: string
  REF_SCHEMA: string
  REF_TABLE: string
  REF_COLUMN: string
}

export interface IndexRow extends OfTable {
  INDEX_NAME: string
  IS_UNIQUE: boolean
  IS_PRIMARY: boolean
  INDEX_TYPE: string
  COLUMN_NAME: string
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
export type CatalogRows = [TableRow, ColumnRow, KeyColumnRow, ForeignKeyRow, IndexRow, RoutineRow, TriggerRow]
