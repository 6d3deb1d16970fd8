/*
 * Decides which workspace tabs hold work that closing would lose. One check per kind of tab reads
 * its marks from the tab itself, from the workbench state handed in, or from the insight and
 * worksheet stores as they are at the moment of the call. The list function leaves out pinned tabs
 * before it asks. Nothing is written here, so the answer holds only until one of those stores
 * changes.
 */
import { useInsightsStore } from '@/frontend/insights/insightsStore'
import { findSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorksheetStore } from '@/frontend/worksheets/worksheetStore'
import type { DirtyTabEntry } from './tabClosePrompt'
import type { InsightTab, SqlWorkspaceTab, WorksheetTab, WorkspaceTab } from './workspaceTab'

type Work = Pick<WorkbenchState, 'sqlTabs' | 'wizardDirty' | 'wizardIr' | 'wizardSql'>

const isSqlTabDirty = (tab: SqlWorkspaceTab, work: Work): boolean => {
  const sqlTab = findSqlTab(work, tab.sqlTabId)
  // A mark on either the tab or its text is enough, but a text of mere whitespace, or one that no
  // longer exists, counts as clean whatever the marks say.
  return Boolean(sqlTab?.sql.trim() && (tab.dirty || sqlTab.dirty))
}

/** A chart that the program drew and nobody has changed is drawn again as easily. */
const isInsightTabDirty = ({ insightTabId }: InsightTab): boolean => {
  const insights = useInsightsStore.getState()
  // The session in front lies in the store's own fields, the others under their key in `sessions`,
  // so the key decides where to look.
  const session = insightTabId === insights.activeSessionKey ? insights : insights.sessions[insightTabId]
  return Boolean(session?.dirty && session.untouched)
}

const isWorksheetTabDirty = ({ worksheetId, dirty }: WorksheetTab): boolean => {
  const { isWorkbookDirty, isWorkbookUntouched } = useWorksheetStore.getState()
  // Being untouched outweighs both marks: a new worksheet closes without a question even when it
  // is marked dirty.
  return (Boolean(dirty) || isWorkbookDirty(worksheetId)) && !isWorkbookUntouched(worksheetId)
}

/** A paused graph has no tables: its work is the SQL beside it. */
export const isWizardDirty = ({
  wizardDirty,
  wizardIr,
  wizardSql,
}: Pick<Work, 'wizardDirty' | 'wizardIr' | 'wizardSql'>): boolean =>
  wizardDirty && (wizardIr.tables.length > 0 || (wizardIr.visualSync === 'paused' && wizardSql.trim() !== ''))

export const holdsUnsavedWork = (tab: WorkspaceTab, work: Work): tab is DirtyTabEntry => {
  switch (tab.kind) {
    case 'sql':
      return isSqlTabDirty(tab, work)
    case 'insight':
      return isInsightTabDirty(tab)
    case 'wizard':
      return isWizardDirty(work)
    case 'table':
      return Boolean(tab.dirty)
    case 'worksheet':
      return isWorksheetTabDirty(tab)
    // Kinds without a case, such as the overview, hold nothing to lose.
    default:
      return false
  }
}

/** The tabs whose closing would lose work. Pinned tabs can't be closed. */
export const collectDirtyTabs = (tabs: WorkspaceTab[], work: Work): DirtyTabEntry[] =>
  tabs.filter((tab): tab is DirtyTabEntry => !tab.isPinned && holdsUnsavedWork(tab, work))
