import type { OfColumn, OfTable } from '@/providers/common/assembleTables'

/** What the statements of `catalogSql.ts` return. */

export interface TableRow extends OfTable {
  TABLE_TYPE: string
  row_estimate: bigint | null
  total_bytes: bigint | null
  oid: string
  /** Of the table that this one is a partition of. */
  whole_oid: string | null
}

export interface ColumnRow extends OfColumn {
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
