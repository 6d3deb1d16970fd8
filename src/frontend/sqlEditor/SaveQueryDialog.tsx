/*
 * Asks for a name and saves one SQL tab under it. Title and database are looked up by the tab's
 * id, so the dialog keeps to that tab even when another one is shown.
 */
import { QueryNameDialog } from '@/frontend/common/QueryNameDialog'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { findSqlTab } from '@/frontend/state/workbench/sql/sqlTabList'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'

interface SaveQueryDialogProps {
  tabId: string
  onClose: () => void
}

export const SaveQueryDialog = ({ tabId, onClose }: SaveQueryDialogProps) => {
  const title = useWorkbenchStore((state) => findSqlTab(state, tabId)?.title ?? '')
  const databaseName = useWorkbenchStore((state) => {
    // An empty object stands in for a tab that has gone, so the lookup still gets an argument.
    const { catalog } = findSqlScope(findSqlTab(state, tabId) ?? {}, state)
    return catalog?.databaseName ?? 'active connection'
  })
  return (
    <QueryNameDialog
      title="Save SQL Query"
      description={`Saved to ${databaseName} for one-click reuse.`}
      placeholder="e.g. Monthly_Revenue"
      queryTitle={title}
      onSave={(name) => void useWorkbenchStore.getState().saveSqlTab(tabId, name)}
      onClose={onClose}
    />
  )
}
