import type { GetWorkbench } from '@/frontend/state/workbench/actionGroup'
import { findSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { holdsUnsavedWork } from '@/frontend/state/workbench/tabs/collectDirtyTabs'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { confirm } from '@/frontend/ui/overlay/confirm'
import { isWizardTab, watchWizardQuery } from './wizardQuery'

/** Whether the wizard holds the only copy of some work. Unchanged text from a SQL tab doesn't count. */
export const holdsUnsavedQuery = (state: WorkbenchState): boolean =>
  state.workspaceTabs.some((tab) => isWizardTab(tab) && holdsUnsavedWork(tab, state)) &&
  findSqlTab(state, state.wizardSourceSqlTabId ?? undefined)?.sql !== state.wizardSql

/** The wizard holds one query, so the next one takes the place of this. */
export const confirmReplacingQuery = async (get: GetWorkbench): Promise<boolean> => {
  const isSameQuery = watchWizardQuery(get)
  const isConfirmed = await confirm({
    title: 'Replace the visual query?',
    text: `Brackwell holds one query at a time, and "${get().wizardTitle || 'Brackwell'}" has unsaved changes.`,
    confirm: 'Discard and Replace',
    danger: true,
  })
  return isConfirmed && isSameQuery()
}
