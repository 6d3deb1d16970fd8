import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import type { SqlTab } from './sqlTab'

/** The text that the SQL view shows, or would show. */
export const shownSqlTab = ({
  sqlTabs,
  activeSqlTabId,
}: Pick<WorkbenchState, 'sqlTabs' | 'activeSqlTabId'>): SqlTab => {
  const tab = sqlTabs.find(({ id }) => id === activeSqlTabId) ?? sqlTabs[0]
  if (!tab) throw new Error('There is always one SQL tab.')
  return tab
}
