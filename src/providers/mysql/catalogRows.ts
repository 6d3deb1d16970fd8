import type { RowDataPacket } from 'mysql2'

/** What the statements of `catalogSql.ts` return. */

export interface OfTable extends RowDataPacket {
  TABLE_SCHEMA: string
  TABLE_NAME: string
}

export interface TableRow extends OfTable {
  TABLE_TYPE: string
  TABLE_ROWS: number | string | null
  TOTAL_BYTES: number | string | null
}

export interface ColumnRow extends OfTable {
  COLUMN_NAME: string
  COLUMN_TYPE: string
  IS_NULLABLE: string
  COLUMN_KEY: string
  COLUMN_DEFAULT: string | null
  CHARACTER_MAXIMUM_LENGTH: number | string | null
  NUMERIC_PRECISION: number | string | null
  NUMERIC_SCALE: number | string | null
  ORDINAL_POSITION: number
  EXTRA: string
  IS_MARIADB: number
}

export interface ForeignKeyRow extends OfTable {
  CONSTRAINT_NAME: string
  COLUMN_NAME: string
  REFERENCED_TABLE_SCHEMA: string
  REFERENCED_TABLE_NAME: string
  REFERENCED_COLUMN_NAME: string
}

export interface IndexRow extends OfTable {
  INDEX_NAME: string
  NON_UNIQUE: number
  /** Missing for an indexed expression. */
  COLUMN_NAME: string | null
  INDEX_TYPE: string | null
}

export interface RoutineRow extends RowDataPacket {
  /** The word for this kind of routine in a CREATE statement. */
  ROUTINE_TYPE: string
  ROUTINE_SCHEMA: string
  ROUTINE_NAME: string
}
