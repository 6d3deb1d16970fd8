import type { ResultSet } from '@/shared/data/queryResult'
import type { SqlTab } from './sqlTab'

export const shownResultSet = ({
  result,
  activeResultSetIndex,
}: Pick<SqlTab, 'result' | 'activeResultSetIndex'>): ResultSet | undefined =>
  result?.resultSets[activeResultSetIndex] ?? result?.resultSets[0]
