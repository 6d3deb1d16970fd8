import type { OfColumn, OfTable } from '@/providers/common/assembleTables'

/** What the statements of `catalogSql.ts` return. */

export interface TableRow extends OfTable {
  TABLE_TYPE: string
  TABLE_ROWS: number | string | null
  TOTAL_BYTES: number | string | null
}

export interface ColumnRow extends OfColumn {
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

export interface RoutineRow {
  /** The word for this kind of routine in a CREATE statement. */
  ROUTINE_TYPE: string
  ROUTINE_SCHEMA: string
  ROUTINE_NAME: string
}
