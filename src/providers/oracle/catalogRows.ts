/** What the statements of `catalogSql.ts` return. Empty text is null on this server. */

export interface OfTable {
  TABLE_NAME: string
}

export interface TableRow extends OfTable {
  /** Missing until statistics are gathered. */
  NUM_ROWS: number | null
}

export interface ViewRow {
  VIEW_NAME: string
}

export interface ColumnRow extends OfTable {
  COLUMN_NAME: string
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

export interface PrimaryKeyRow extends OfTable {
  COLUMN_NAME: string
}

export interface ForeignKeyRow extends OfTable {
  CONSTRAINT_NAME: string
  COLUMN_NAME: string
  REF_TABLE: string
  REF_COLUMN: string
}

export interface IndexRow extends OfTable {
  INDEX_NAME: string
  UNIQUENESS: string
  INDEX_TYPE: string
  COLUMN_NAME: string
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
