import { useState } from 'react'
import { QueryNameDialog } from '@/frontend/common/QueryNameDialog'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { awaitQueryChanges } from '@/frontend/state/workbench/savedQueries/queryTurns'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { findSqlTab, savedQueryIdFor, shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { SqlCodeEditor } from './code/SqlCodeEditor'
import { ResultsSplit } from './ResultsSplit'
import { SqlResults } from './results/SqlResults'
import { runByKey } from './runShownSql'
import { SessionTags } from './SessionTags'
import { SqlEditorHeader } from './SqlEditorHeader'

interface SaveQueryDialogProps {
  tabId: string
  onClose: () => void
}

const SaveQueryDialog = ({ tabId, onClose }: SaveQueryDialogProps) => {
  const title = useWorkbenchStore((state) => findSqlTab(state, tabId)?.title ?? '')
  const databaseName = useWorkbenchStore((state) => {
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

const { getState } = useWorkbenchStore

/** A query that has been saved before goes on under its name; any other asks for one. */
const useSaveQuery = () => {
  const [unnamedTabId, setUnnamedTabId] = useState<string>()

  const triggerSave = async () => {
    const { id } = shownSqlTab(getState())
    await awaitQueryChanges()
    const { activeConnectionId, saveSqlTab } = getState()
    const tab = findSqlTab(getState(), id)
    if (!tab) return
    const connectionId = tab.connectionId ?? activeConnectionId
    if (!connectionId) return
    if (savedQueryIdFor(tab, connectionId)) void saveSqlTab(tab.id)
    else setUnnamedTabId(tab.id)
  }

  useShortcut('CmdOrCtrl+S', () => void triggerSave())

  return {
    triggerSave,
    saveDialog: unnamedTabId && (
      <SaveQueryDialog tabId={unnamedTabId} onClose={() => setUnnamedTabId(undefined)} />
    ),
  }
}

export const SqlEditorView = () => {
  const { triggerSave, saveDialog } = useSaveQuery()
  const connectionId = useWorkbenchStore(
    (state) => shownSqlTab(state).connectionId ?? state.activeConnectionId,
  )
  return (
    <section aria-label="SQL Editor" className="@container flex h-full flex-col" onKeyDownCapture={runByKey}>
      <SqlEditorHeader onSave={() => void triggerSave()} />
      <div className="flex flex-wrap gap-1.5 border-line border-b bg-subtle px-3.5 py-1 empty:hidden">
        <SessionTags connectionId={connectionId} />
      </div>
      <ResultsSplit editor={<SqlCodeEditor />} results={<SqlResults />} />
      {saveDialog}
    </section>
  )
}
