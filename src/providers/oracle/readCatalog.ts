import { assembleCatalog } from '@/providers/common/assembleCatalog'
import { assembleIndexes, type IndexColumn } from '@/providers/common/assembleIndexes'
import { describeReference } from '@/providers/common/describeReference'
import { describeRoutine } from '@/providers/common/describeRoutine'
import { groupRows } from '@/providers/common/groupRows'
import { toNameKey } from '@/providers/common/toNameKey'
import type {
  CatalogColumn,
  CatalogForeignKey,
  CatalogTable,
  SchemaCatalog,
} from '@/shared/data/schemaCatalog'
import type { ActiveOracleConnection } from './activeConnection'
import type {
  ColumnRow,
  ForeignKeyRow,
  IndexRow,
  OfTable,
  PrimaryKeyRow,
  RoutineRow,
  TableRow,
  TriggerRow,
  ViewRow,
} from './catalogRows'
import {
  COLUMNS_SQL,
  FOREIGN_KEYS_SQL,
  INDEXES_SQL,
  PRIMARY_KEYS_SQL,
  ROUTINES_SQL,
  TABLES_SQL,
  TRIGGERS_SQL,
  VIEWS_SQL,
} from './catalogSql'

/**
 * The login's own schema as the server writes it: in capital letters, unless the name is quoted. A proxy
 * names in brackets whom it works for.
 */
export const getOwnerName = (username = ''): string => {
  const name = /\[(.+)\]$/.exec(username.trim())?.[1] ?? username.trim()
  return /^"(.+)"$/.exec(name)?.[1] ?? (name.toUpperCase() || 'USER')
}

const getTable = (row: OfTable): string => row.TABLE_NAME
const getColumn = (row: PrimaryKeyRow): string => toNameKey(row.TABLE_NAME, row.COLUMN_NAME)

const describeIndexColumn = (row: IndexRow): IndexColumn => ({
  name: row.INDEX_NAME,
  column: row.COLUMN_NAME,
  isUnique: row.UNIQUENESS === 'UNIQUE',
  isPrimary: false,
  type: row.INDEX_TYPE,
})

const describeColumn = (row: ColumnRow, isPrimaryKey: boolean, key?: CatalogForeignKey): CatalogColumn => {
  const defaultValue = row.DATA_DEFAULT?.trim() || null
  return {
    name: row.COLUMN_NAME,
    dataType: row.DATA_TYPE,
    nullable: row.NULLABLE === 'Y',
    isPrimaryKey,
    ...describeReference(key),
    defaultValue,
    maxLength: row.DATA_LENGTH,
    precision: row.DATA_PRECISION,
    scale: row.DATA_SCALE,
    ordinalPosition: row.COLUMN_ID,
    isIdentity: row.IDENTITY_COLUMN === 'YES',
    // Columns of objects and XML are called virtual, too, but have no expression: they can be written.
    isComputed: row.VIRTUAL_COLUMN === 'YES' && defaultValue !== null,
  }
}

/** The body needs its CREATE statement: alone, it would run at once. */
const describeTrigger = ({ DESCRIPTION, WHEN_CLAUSE, TRIGGER_BODY }: TriggerRow): string | null => {
  const condition = WHEN_CLAUSE ? `WHEN (${WHEN_CLAUSE})\n` : ''
  return TRIGGER_BODY && `CREATE OR REPLACE TRIGGER ${DESCRIPTION.trimEnd()}\n${condition}${TRIGGER_BODY}`
}

export const readCatalog = async (connection: ActiveOracleConnection): Promise<SchemaCatalog> => {
  const { profile } = connection
  const [
    tableRows,
    viewRows,
    columnRows,
    primaryKeyRows,
    foreignKeyRows,
    indexRows,
    routineRows,
    triggerRows,
  ] = await connection.userSession.lendOther((session) =>
    Promise.all([
      session.read<TableRow>(TABLES_SQL),
      session.read<ViewRow>(VIEWS_SQL),
      session.read<ColumnRow>(COLUMNS_SQL),
      session.read<PrimaryKeyRow>(PRIMARY_KEYS_SQL),
      session.read<ForeignKeyRow>(FOREIGN_KEYS_SQL),
      session.read<IndexRow>(INDEXES_SQL),
      session.read<RoutineRow>(ROUTINES_SQL),
      session.read<TriggerRow>(TRIGGERS_SQL),
    ]),
  )

  const owner = getOwnerName(profile.username)
  const describeForeignKey = (row: ForeignKeyRow): CatalogForeignKey => ({
    name: row.CONSTRAINT_NAME,
    column: row.COLUMN_NAME,
    referencedSchema: owner,
    referencedTable: row.REF_TABLE,
    referencedColumn: row.REF_COLUMN,
  })

  const primaryKeys = new Set(primaryKeyRows.map(getColumn))
  const foreignKeys = groupRows(foreignKeyRows, getTable, describeForeignKey)
  const foreignKeyOf = new Map(foreignKeyRows.map((row) => [getColumn(row), describeForeignKey(row)]))
  const indexColumns = groupRows(indexRows, getTable, describeIndexColumn)
  const columns = groupRows(columnRows, getTable, (row) =>
    describeColumn(row, primaryKeys.has(getColumn(row)), foreignKeyOf.get(getColumn(row))),
  )
  const describeTable = (
    kind: CatalogTable['kind'],
    name: string,
    rowCount?: number | null,
  ): CatalogTable => ({
    schema: owner,
    name,
    fullName: `${owner}.${name}`,
    kind,
    // The server counts now and then, so 0 may be old.
    rowCountEstimate: rowCount || undefined,
    columns: columns.get(name) ?? [],
    indexes: assembleIndexes(indexColumns.get(name)),
    foreignKeys: foreignKeys.get(name) ?? [],
  })

  return assembleCatalog(profile, 'oracle', {
    schemas: [owner],
    tables: [
      ...tableRows.map((row) => describeTable('table', row.TABLE_NAME, row.NUM_ROWS)),
      ...viewRows.map((row) => describeTable('view', row.VIEW_NAME)),
    ],
    routines: [
      ...routineRows.map((row) =>
        describeRoutine(
          row.OBJECT_TYPE === 'FUNCTION' ? 'function' : 'procedure',
          owner,
          row.OBJECT_NAME,
          null,
        ),
      ),
      ...triggerRows.map((row) => describeRoutine('trigger', owner, row.TRIGGER_NAME, describeTrigger(row))),
    ],
  })
}
