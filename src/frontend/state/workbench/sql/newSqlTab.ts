import { nextSqlTabNumber } from '@/frontend/state/workbench/tabs/tabIds'
import type { SqlTab } from './sqlTab'

/** A text that has not run yet. */
export const newSqlTab = (title: string | undefined, sql: string, more: Partial<SqlTab> = {}): SqlTab => {
  const number = nextSqlTabNumber()
  return {
    id: `tab-${number}`,
    title: title ?? `Query_${number}`,
    sql,
    result: null,
    activeResultSetIndex: 0,
    running: false,
    error: null,
    ...more,
  }
}
