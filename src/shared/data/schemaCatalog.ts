import type { SqlDialect } from './sqlDialect'

export interface SchemaCatalog {
  /** Of a profile or a federation session. */
  connectionId: string
  databaseName: string
  dialect: SqlDialect
  schemas: string[]
  tables: CatalogTable[]
  views: CatalogTable[]
  procedures: CatalogRoutine[]
  functions: CatalogRoutine[]
  triggers: CatalogRoutine[]
  refreshedAt: string
  /** How the source was read, where the user may have expected something else. */
  notices?: string[]
}

export interface CatalogTable {
  schema: string
  name: string
  /** Schema and name joined by a dot; the bare name where the source has no schemas. */
  fullName: string
  kind: 'table' | 'view'
  rowCountEstimate?: number
  storageSizeBytes?: number
  /** Its rows and bytes are those of another table too. */
  isPart?: boolean
  columns: CatalogColumn[]
  indexes: CatalogIndex[]
  foreignKeys: CatalogForeignKey[]
  ddl?: string
}

export interface CatalogColumn {
  name: string
  dataType: string
  /** SQLite holds numbers and texts alike in a column that declares no type, such as a sum in a view. */
  isUntyped?: boolean
  nullable: boolean
  isPrimaryKey: boolean
  isForeignKey: boolean
  /** Present exactly when `isForeignKey` is true. */
  foreignKeyTarget?: ForeignKeyTarget
  /** The expression as the source writes it. */
  defaultValue?: string | null
  maxLength?: number | null
  precision?: number | null
  scale?: number | null
  /** Counts from 1. */
  ordinalPosition: number
  /** The source generates the value. */
  isIdentity?: boolean
  /** PostgreSQL: it takes a value only from a statement that says OVERRIDING SYSTEM VALUE. */
  isAlwaysIdentity?: boolean
  /** The value can't be written. */
  isComputed?: boolean
  /** Its texts are days that SQL doesn't read, such as "27.12.2026". Absent where nobody has looked. */
  hasUnreadDays?: boolean
}

export interface ForeignKeyTarget {
  schema: string
  table: string
  column: string
}

export interface CatalogIndex {
  name: string
  /** In key order. */
  columns: string[]
  isUnique: boolean
  /** The index of the primary key. */
  isPrimary: boolean
  type?: string
}

/** One referencing column; a key over several columns gives several of these. */
export interface CatalogForeignKey {
  name: string
  column: string
  referencedSchema: string
  referencedTable: string
  referencedColumn: string
}

export interface CatalogRoutine {
  schema: string
  name: string
  fullName: string
  kind: 'procedure' | 'function' | 'trigger'
  definition?: string
  /** Tells apart routines of one kind and name, where the source has any: "(integer, text)", " on orders". */
  signature?: string
  /** Another routine has the same kind and name. */
  isOverloaded?: boolean
}

/** Identifies a starred routine, even if others later get the same name. */
export const getRoutineKey = ({ fullName, signature = '' }: CatalogRoutine): string => fullName + signature

export const getRoutineLabel = (routine: CatalogRoutine): string =>
  routine.isOverloaded ? getRoutineKey(routine) : routine.fullName
