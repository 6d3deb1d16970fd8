import { useEffect, useState } from 'react'
import { workbench } from '@/frontend/shell/workbench'
import { isDateType } from '@/shared/columns/describeColumn'
import type { ReadRequest } from '@/shared/data/queryRequest'
import type { CatalogColumn, CatalogTable } from '@/shared/data/schemaCatalog'
import type { SqlDialect } from '@/shared/data/sqlDialect'
import { cellReader } from '@/shared/grid/rows/cellText'
import { parseUtcDate } from '@/shared/insights/engine/values/parseUtcDate'
import { isWrittenDay } from '@/shared/insights/engine/values/writtenDays'
import { isDate } from '@/shared/insights/scorecard/columnOrders'
import { buildDialectSelectTableSql } from '@/shared/insights/source/resolveSourceSql'
import { quoteIdent } from '@/shared/sql/quoting'
import type { Tables } from './builderChoices'

/** So many rows tell how a column's days are written. */
const ENOUGH_ROWS = 10_000

/** A slow view would keep the other columns waiting. */
const TIMEOUT_MS = 5000

interface Scope {
  connectionId: string | null | undefined
  tables: Tables
  dialect: SqlDialect
}

/** Whether a column holds days that SQL doesn't read, such as "27.12.2026" or a count of milliseconds. */
const hasUnreadDays = async (
  { schema, name }: CatalogTable,
  column: CatalogColumn,
  run: Pick<ReadRequest, 'connectionId' | 'queryId'>,
  dialect: SqlDialect,
): Promise<boolean> => {
  const first = buildDialectSelectTableSql({ schema, tableName: name }, dialect, ENOUGH_ROWS)
  const texts = quoteIdent(column.name, dialect)
  const sql = `SELECT DISTINCT ${texts} FROM (${first}) t WHERE ${texts} NOT LIKE '____-__-__%'`
  const { resultSets } = await workbench.query.read({ ...run, sql, maxRows: 20, timeoutMs: TIMEOUT_MS })
  const days = resultSets[0]?.rows.map(cellReader(column.name)) ?? []
  return days.some((day) => isWrittenDay(day) || parseUtcDate(day) !== null)
}

/** The columns with such days, as they are found. SQLite keeps texts in any column. */
export const useUnreadDays = ({ connectionId, tables, dialect }: Scope): readonly CatalogColumn[] => {
  const [found, setFound] = useState<readonly CatalogColumn[]>([])
  useEffect(() => {
    if (!connectionId) return
    let isOpen = true
    const run = { connectionId, queryId: crypto.randomUUID() }
    const search = async () => {
      for (const table of tables)
        for (const column of table.columns) {
          const mayHoldTexts = isDate(column) && (dialect === 'sqlite' || !isDateType(column.dataType))
          if (!isOpen || !mayHoldTexts) continue
          // A column that can't be read fails where it is used.
          const isUnread = await hasUnreadDays(table, column, run, dialect).catch(() => false)
          if (isUnread) setFound((others) => [...others, column])
        }
    }
    void search()
    return () => {
      isOpen = false
      workbench.query.cancel(connectionId, run.queryId).catch(() => {})
    }
  }, [connectionId, tables, dialect])
  return found
}

export const markUnreadDays = (tables: Tables, unread: readonly CatalogColumn[]): Tables =>
  tables.map((table) => ({
    ...table,
    columns: table.columns.map((column) =>
      unread.includes(column) ? { ...column, hasUnreadDays: true } : column,
    ),
  }))
