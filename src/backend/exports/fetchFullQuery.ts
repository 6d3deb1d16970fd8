import type { ReadableSource } from '@/backend/data/routeConnection'
import { splitScript } from '@/providers/common/splitScript'
import { isReadOnlySelectSql } from '@/providers/safety/isReadOnlySelectSql'
import type { ResultSet } from '@/shared/data/queryResult'
import { MAX_EXPORT_ROWS, type ResultsExportRequest } from '@/shared/exports/resultsExport'

export interface FullQuery
  extends Pick<ResultsExportRequest, 'connectionId' | 'resultSetIndex' | 'ownSession'> {
  sql: string
}

export type FullQueryRows = Pick<ResultSet, 'columns' | 'rows' | 'truncated'>

const RUN_ALONE = 'To export all rows of one result, run its query by itself first.'

/** Runs an exported query again for all of its rows. A text that writes would write twice, and is refused. */
export const fetchFullQuery = async (
  source: ReadableSource,
  { connectionId, sql, resultSetIndex = 0, ownSession }: FullQuery,
): Promise<FullQueryRows> => {
  const dialect = await source.getDialect(connectionId)
  const statements = splitScript(sql, dialect)
  const check = isReadOnlySelectSql(sql, dialect)
  if (!check.ok) throw new Error(statements.length > 1 ? `${check.reason}\n${RUN_ALONE}` : check.reason)

  // SQL Server needs no semicolons, and reads all of a text at once. Elsewhere each query has one result.
  const shown = dialect === 'tsql' ? undefined : statements[resultSetIndex]
  const { resultSets, error } = await source.readQuery({
    connectionId,
    sql: shown?.text ?? sql,
    page: 1,
    pageSize: MAX_EXPORT_ROWS,
    maxRows: MAX_EXPORT_ROWS,
    rerunOf: { ownSession },
  })
  if (error !== undefined) throw new Error(error)
  return resultSets[shown ? 0 : resultSetIndex] ?? { columns: [], rows: [] }
}
