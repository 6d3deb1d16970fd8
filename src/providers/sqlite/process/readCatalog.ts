import { describeReference } from '@/providers/common/describeReference'
import type { SqliteDatabase, SqliteStatement } from '@/providers/sqlite/engine'
import type {
  CatalogColumn,
  CatalogForeignKey,
  CatalogIndex,
  CatalogRoutine,
  CatalogTable,
} from '@/shared/data/schemaCatalog'

/** Everything lies in the one schema that the engine calls so. */
export const MAIN_SCHEMA = 'main'

interface MasterRow {
  type: 'table' | 'view' | 'trigger' | 'index'
  name: string
  sql: string | null
}

interface ColumnRow {
  cid: number
  name: string
  type: string
  notnull: number
  dflt_value: string | null
  /** Place in the primary key, from 1; 0 outside it. */
  pk: number
  /** 1: hidden column of a virtual table; 2 and 3: generated. */
  hidden: number
}

interface ForeignKeyRow {
  /** Place in a key of several columns, from 0. */
  seq: number
  table: string
  from: string
  /** Null when the key names no column and so means the parent's primary key. */
  to: string | null
}

interface IndexRow {
  name: string
  unique: number
  origin: string
}

interface CatalogObjects {
  tables: CatalogTable[]
  views: CatalogTable[]
  triggers: CatalogRoutine[]
}

/** Reads what the database holds, without row counts. */
export const readCatalogObjects = (database: SqliteDatabase): CatalogObjects => {
  const masterRows = database
    .prepare<[], MasterRow>(
      "SELECT type, name, sql FROM sqlite_master WHERE name NOT LIKE 'sqlite_%' ORDER BY type, name",
    )
    .all()
  const readTable = createTableReader(database)
  const objects: CatalogObjects = { tables: [], views: [], triggers: [] }
  for (const row of masterRows) {
    if (row.type === 'trigger') objects.triggers.push(describeTrigger(row))
    if (row.type === 'table') objects.tables.push(readTable(row))
    if (row.type === 'view') objects.views.push(readTable(row))
  }
  return objects
}

const describeTrigger = ({ name, sql }: MasterRow): CatalogRoutine => ({
  schema: MAIN_SCHEMA,
  name,
  fullName: `${MAIN_SCHEMA}.${name}`,
  kind: 'trigger',
  definition: sql ?? undefined,
})

/** A view of a table that is gone has no columns, and is still listed: else nobody could drop it. */
const readRows = <Row>(statement: SqliteStatement<[string], Row>, tableName: string): Row[] => {
  try {
    return statement.all(tableName)
  } catch {
    return []
  }
}

const createTableReader = (database: SqliteDatabase) => {
  const columnRows = database.prepare<[string], ColumnRow>('SELECT * FROM pragma_table_xinfo(?)')
  const primaryKey = database
    .prepare<[string], string>('SELECT name FROM pragma_table_xinfo(?) WHERE pk > 0 ORDER BY pk')
    .pluck()
  const foreignKeyRows = database.prepare<[string], ForeignKeyRow>('SELECT * FROM pragma_foreign_key_list(?)')
  const indexRows = database.prepare<[string], IndexRow>('SELECT * FROM pragma_index_list(?)')
  const indexColumns = database
    .prepare<[string], string | null>('SELECT name FROM pragma_index_info(?) ORDER BY seqno')
    .pluck()

  const readColumnRows = (tableName: string): ColumnRow[] =>
    readRows(columnRows, tableName).filter(({ hidden }) => hidden !== 1)

  const readForeignKeys = (tableName: string): CatalogForeignKey[] =>
    foreignKeyRows.all(tableName).map(({ table, from, to, seq }, index) => ({
      name: `fk_${tableName}_${from}_${index + 1}`,
      column: from,
      referencedSchema: MAIN_SCHEMA,
      referencedTable: table,
      // A parent without that key is an error in the schema; its column is probably called the same.
      referencedColumn: to ?? readRows(primaryKey, table)[seq] ?? from,
    }))

  const readIndexes = (tableName: string): CatalogIndex[] =>
    indexRows.all(tableName).map(({ name, unique, origin }) => ({
      name,
      columns: indexColumns.all(name).filter((column) => column !== null),
      isUnique: unique === 1,
      isPrimary: origin === 'pk',
    }))

  return ({ type, name, sql }: MasterRow): CatalogTable => {
    const isView = type === 'view'
    const foreignKeys = isView ? [] : readForeignKeys(name)
    return {
      schema: MAIN_SCHEMA,
      name,
      fullName: name,
      kind: isView ? 'view' : 'table',
      columns: describeColumns(readColumnRows(name), foreignKeys),
      indexes: isView ? [] : readIndexes(name),
      foreignKeys,
      ddl: sql === null ? undefined : `${sql};`,
    }
  }
}

const describeColumns = (rows: ColumnRow[], foreignKeys: CatalogForeignKey[]): CatalogColumn[] => {
  const hasOneKeyColumn = rows.filter(({ pk }) => pk > 0).length === 1
  return rows.map(({ cid, name, type, notnull, dflt_value, pk, hidden }) => {
    const key = foreignKeys.findLast(({ column }) => column === name)
    const isComputed = hidden > 1
    return {
      name,
      dataType: type || 'TEXT',
      isUntyped: type ? undefined : true,
      nullable: notnull === 0 && pk === 0,
      isPrimaryKey: pk > 0,
      ...describeReference(key),
      defaultValue: dflt_value,
      ordinalPosition: cid + 1,
      // Exactly this type makes the column another name of the row id.
      isIdentity: !isComputed && hasOneKeyColumn && pk === 1 && /^\s*INTEGER\s*$/i.test(type),
      isComputed,
    }
  })
}
