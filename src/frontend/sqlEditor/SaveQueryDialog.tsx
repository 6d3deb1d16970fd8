import { useState } from 'react'
import { findSqlTab } from '@/frontend/state/workbench/sql/sqlTabList'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import { TextField } from '@/frontend/ui/TextField'
import { withoutSqlSuffix } from '@/shared/queries/withoutSqlSuffix'

interface SaveQueryDialogProps {
  tabId: string
  onClose: () => void
}

export const SaveQueryDialog = ({ tabId, onClose }: SaveQueryDialogProps) => {
  const databaseName = useWorkbenchStore((state) => state.catalog?.databaseName ?? 'active connection')
  const title = useWorkbenchStore((state) => findSqlTab(state, tabId)?.title ?? '')
  const [name, setName] = useState(() => withoutSqlSuffix(title))
  const save = () => {
    void useWorkbenchStore.getState().saveSqlTab(tabId, name.trim())
    onClose()
  }
  return (
    <Dialog
      size="sm"
      title="Save SQL Query"
      description={`Saved to ${databaseName} for one-click reuse.`}
      submit={{ label: 'Save Query', disabled: !name.trim(), run: save }}
      onClose={onClose}
    >
      <TextField
        aria-label="Name of the query"
        placeholder="e.g. Monthly_Revenue"
        value={name}
        onChange={setName}
      />
    </Dialog>
  )
}
