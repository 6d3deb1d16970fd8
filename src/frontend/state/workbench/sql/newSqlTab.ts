import { nextSqlTabNumber } from '@/frontend/state/workbench/tabs/tabIds'
import { INITIAL_SQL_TAB, type SqlTab } from './sqlTab'

/** A text that has not run yet. */
export const newSqlTab = (title: string | undefined, sql: string, more: Partial<SqlTab> = {}): SqlTab => {
  const number = nextSqlTabNumber()
  return { ...INITIAL_SQL_TAB, id: `tab-${number}`, title: title ?? `Query_${number}`, sql, ...more }
}
