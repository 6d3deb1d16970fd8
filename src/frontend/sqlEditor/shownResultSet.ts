/*
 * Picks the result set at the active index, else the first one, and gives undefined without a
 * result.
 */
import type { SqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import type { ResultSet } from '@/shared/data/queryResult'

export const shownResultSet = ({
  result,
  activeResultSetIndex,
}: Pick<SqlTab, 'result' | 'activeResultSetIndex'>): ResultSet | undefined =>
  result?.resultSets[activeResultSetIndex] ?? result?.resultSets[0]
