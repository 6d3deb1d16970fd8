/** What the statements of `catalogSql.ts` return. */

export interface TableRow {
  table_schema: string
  table_name: string
  table_type: string
  row_estimate: bigint | null
  total_bytes: bigint | null
  oid: string
  /** Of the table that this one is a partition of. */
  whole_oid: string | null
}

export interface ColumnRow {
  table_schema: string
  table_name: string
  column_name: string
  data_type: string
  is_nullable: boolean
  column_default: string | null
  character_maximum_length: number | null
  numeric_precision: number | null
  numeric_scale: number | null
  ordinal_position: number
  /** 'a' for always, 'd' by default, or empty. */
  identity: string
  is_generated: boolean
}

export interface PrimaryKeyRow {
  table_schema: string
  table_name: string
  column_name: string
}

export interface ForeignKeyRow {
  constraint_name: string
  table_schema: string
  table_name: string
  column_name: string
  ref_schema: string
  ref_table: string
  ref_column: string
}

export interface IndexRow {
  schemaname: string
  tablename: string
  indexname: string
  is_unique: boolean
  is_primary: boolean
  /** A JSON list. */
  column_names: string
}

export interface RoutineRow {
  routine_schema: string
  routine_name: string
  routine_type: string | null
  definition: string | null
  argument_types: string
}

export interface TriggerRow {
  trigger_schema: string
  trigger_name: string
  event_object_table: string
  definition: string | null
}
