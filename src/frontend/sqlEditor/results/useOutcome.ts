import { useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { useLastingRun } from '@/frontend/sqlEditor/useLastingRun'
import { useShownSqlTab } from '@/frontend/sqlEditor/useShownSqlTab'
import { isAheadOfRows } from '@/frontend/state/workbench/sql/gridSql'
import { type SqlTab, shownResultSet } from '@/frontend/state/workbench/sql/sqlTab'

/** What a tab's last run has brought, as far as it is drawn. */
const outcomeOf = (tab: SqlTab) => ({
  tabId: tab.id,
  running: tab.running,
  error: tab.error,
  result: tab.result,
  resultSetIndex: tab.activeResultSetIndex,
  resultSet: shownResultSet(tab),
  executedSql: tab.result ? tab.lastExecutedSql?.trim() || tab.sql : '',
  ranSelection: tab.lastExecutedWasSelection ?? false,
  maxRows: tab.maxRows,
  maximized: tab.resultsMaximized ?? false,
  isAheadOfRows: isAheadOfRows(tab),
})

export type Outcome = ReturnType<typeof outcomeOf>

/** A run that is over at once goes from the old rows straight to the new ones. */
export const useOutcome = (): Outcome => {
  const current = useShownSqlTab(useShallow(outcomeOf))
  const isNoticed = useLastingRun()
  const [shown, setShown] = useState(current)
  const holds = current.running && !isNoticed && current.tabId === shown.tabId
  if (current === shown || holds) return shown
  setShown(current)
  return current
}
