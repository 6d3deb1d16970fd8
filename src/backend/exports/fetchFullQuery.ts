/*
 * Checks that the whole text only reads, then reads the asked result again as one page as large as
 * an export may be. Refusals and failed statements both reach the caller as thrown errors.
 */
import { readResult } from '@/backend/data/readResult'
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
  const check = isReadOnlySelectSql(sql, dialect)
  // The check covers the whole text, not just the statement behind `resultSetIndex`. The split
  // only decides whether the advice to run one query alone makes sense.
  if (!check.ok) {
    const isScript = splitScript(sql, dialect).length > 1
    throw new Error(isScript ? `${check.reason}\n${RUN_ALONE}` : check.reason)
  }
  const { resultSets, error } = await readResult(source, {
    connectionId,
    sql,
    resultSetIndex,
    page: 1,
    pageSize: MAX_EXPORT_ROWS,
    maxRows: MAX_EXPORT_ROWS,
    rerunOf: { ownSession },
  })
  // A failing statement comes back as a value here, not as an exception.
  if (error !== undefined) throw new Error(error)
  // The asked result stands first, whatever its index was. Without any result, the export is an
  // empty table.
  return resultSets[0] ?? { columns: [], rows: [] }
}
