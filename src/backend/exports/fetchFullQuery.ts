import type { ReadableSource } from '@/backend/data/routeConnection'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import type { ResultSet } from '@/shared/data/queryResult'
import { MAX_EXPORT_ROWS, type ResultsExportRequest } from '@/shared/exports/resultsExport'

/** A query can have several results. The columns tell which of them the page shows. */
export interface FullQuery extends Pick<ResultsExportRequest, 'connectionId' | 'columns' | 'ownSession'> {
  sql: string
}

export type FullQueryRows = Pick<ResultSet, 'columns' | 'rows' | 'truncated'>

/** Runs an exported query again for all of its rows. One that writes would write twice, and is refused. */
export const fetchFullQuery = async (
  source: ReadableSource,
  { connectionId, sql, columns, ownSession }: FullQuery,
): Promise<FullQueryRows> => {
  const check = isReadOnlySelectSql(sql, await source.getDialect(connectionId))
  if (!check.ok) throw new Error(check.reason)

  const query = {
    connectionId,
    sql,
    page: 1,
    pageSize: MAX_EXPORT_ROWS,
    maxRows: MAX_EXPORT_ROWS,
    rerunOf: { ownSession },
  }
  const { resultSets, error } = await source.readQuery(query)
  if (error !== undefined) throw new Error(error)

  const shown = columns && JSON.stringify(namesOf(columns))
  const match = resultSets.find((set) => JSON.stringify(namesOf(set.columns)) === shown)
  return match ?? resultSets[0] ?? { columns: [], rows: [] }
}

const namesOf = (columns: { name: string }[]) => columns.map(({ name }) => name)
