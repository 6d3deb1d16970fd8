import type { OfColumn, OfTable } from '@/providers/common/assembleTables'

/** What the statements of `catalogSql.ts` return. Empty text is null on this server. */

export interface TableRow extends OfTable {
  TABLE_TYPE: string
  /** Missing until statistics are gathered. */
  NUM_ROWS: number | null
}

export interface ColumnRow extends OfColumn {
  DATA_TYPE: string
  NULLABLE: string
  DATA_DEFAULT: string | null
  DATA_LENGTH: number | null
  DATA_PRECISION: number | null
  DATA_SCALE: number | null
  COLUMN_ID: number
  IDENTITY_COLUMN: string
  VIRTUAL_COLUMN: string
}

export interface RoutineRow {
  OBJECT_NAME: string
  OBJECT_TYPE: string
}

export interface TriggerRow {
  TRIGGER_NAME: string
  /** The trigger's name, event and table, as its author wrote them. */
  DESCRIPTION: string
  WHEN_CLAUSE: string | null
  TRIGGER_BODY: string | null
}
