import { assembleCatalog } from '@/providers/common/assembleCatalog'
import {
  assembleTables,
  type ForeignKeyRow,
  type IndexRow,
  type OfColumn,
} from '@/providers/common/assembleTables'
import { describeRoutine } from '@/providers/common/describeRoutine'
import type { SchemaCatalog } from '@/shared/data/schemaCatalog'
import type { ActiveOracleConnection } from './activeConnection'
import type { ColumnRow, RoutineRow, TableRow, TriggerRow } from './catalogRows'
import {
  COLUMNS_SQL,
  FOREIGN_KEYS_SQL,
  INDEXES_SQL,
  PRIMARY_KEYS_SQL,
  ROUTINES_SQL,
  TABLES_SQL,
  TRIGGERS_SQL,
} from './catalogSql'

/**
 * The login's own schema as the server writes it: in capital letters, unless the name is quoted. A proxy
 * names in brackets whom it works for.
 */
export const getOwnerName = (username = ''): string => {
  const name = /\[(.+)\]$/.exec(username.trim())?.[1] ?? username.trim()
  return /^"(.+)"$/.exec(name)?.[1] ?? (name.toUpperCase() || 'USER')
}

const describeColumn = (row: ColumnRow) => {
  const defaultValue = row.DATA_DEFAULT?.trim() || null
  return {
    name: row.COLUMN_NAME,
    dataType: row.DATA_TYPE,
    nullable: row.NULLABLE === 'Y',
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

export const readCatalog = async ({
  profile,
  userSession,
}: ActiveOracleConnection): Promise<SchemaCatalog> => {
  const owner = getOwnerName(profile.username)
  const [tableRows, columnRows, keyColumnRows, foreignKeyRows, indexRows, routineRows, triggerRows] =
    await userSession.lendOther((session) => {
      const read = async <Row>(sql: string) => {
        const rows = await session.read<Row>(sql)
        return rows.map((row) => ({ ...row, TABLE_SCHEMA: owner, REF_SCHEMA: owner }))
      }
      return Promise.all([
        read<TableRow>(TABLES_SQL),
        read<ColumnRow>(COLUMNS_SQL),
        read<OfColumn>(PRIMARY_KEYS_SQL),
        read<ForeignKeyRow>(FOREIGN_KEYS_SQL),
        read<IndexRow>(INDEXES_SQL),
        session.read<RoutineRow>(ROUTINES_SQL),
        session.read<TriggerRow>(TRIGGERS_SQL),
      ])
    })

  return assembleCatalog(profile, 'oracle', {
    schemas: [owner],
    tables: await assembleTables({
      tableRows,
      columnRows,
      keyColumnRows,
      foreignKeyRows,
      indexRows,
      describeColumn,
      // The server counts now and then, so 0 may be old.
      measure: (row) => ({ rowCountEstimate: row.NUM_ROWS || undefined }),
    }),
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
