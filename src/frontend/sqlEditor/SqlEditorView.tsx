/*
 * Lays out the SQL editor from its header, session tags, code and results, and holds the one path
 * by which its text is saved. The Save button and the shortcut both call triggerSave, which saves
 * a known query at once and otherwise opens the name dialog. Keys go to runByKey in the capture
 * phase, before the code editor inside gets them.
 */
import { useState } from 'react'
import { QueryNameDialog } from '@/frontend/common/QueryNameDialog'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { awaitQueryChanges } from '@/frontend/state/workbench/savedQueries/queryTurns'
import { findSqlScope } from '@/frontend/state/workbench/sql/sqlScope'
import { findSqlTab, type SqlTab, savedQueryIdFor, shownSqlTab } from '@/frontend/state/workbench/sql/sqlTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { SqlCodeEditor } from './code/SqlCodeEditor'
import { ResultsSplit } from './ResultsSplit'
import { SqlResults } from './results/SqlResults'
import { runByKey } from './runShownSql'
import { SessionTags } from './SessionTags'
import { SqlEditorHeader } from './SqlEditorHeader'

const { getState } = useWorkbenchStore

/** A query that has been saved before goes on under its name; any other asks for one. */
const useSaveQuery = () => {
  // The tab that waits for a name, which also tells whether the dialog is open: undefined closes
  // it.
  const [unnamed, setUnnamed] = useState<SqlTab>()

  const triggerSave = async () => {
    // Only the id is kept across the wait. The tab may be changed or closed meanwhile, so it is
    // looked up again afterwards, and saving ends quietly if it has gone.
    const { id } = shownSqlTab(getState())
    await awaitQueryChanges()
    const { activeConnectionId, saveSqlTab } = getState()
    const tab = findSqlTab(getState(), id)
    if (!tab) return
    const connectionId = tab.connectionId ?? activeConnectionId
    if (!connectionId) return
    // The question is asked for this connection, not for the tab alone: where it gives no saved
    // query, a name is needed.
    if (savedQueryIdFor(tab, connectionId)) void saveSqlTab(tab.id)
    else setUnnamed(tab)
  }

  useShortcut('CmdOrCtrl+S', () => void triggerSave())

  const databaseName = unnamed && findSqlScope(unnamed, getState()).catalog?.databaseName
  return {
    triggerSave,
    saveDialog: unnamed && (
      <QueryNameDialog
        title="Save SQL Query"
        description={`Saved to ${databaseName ?? 'active connection'} for one-click reuse.`}
        placeholder="e.g. Monthly_Revenue"
        queryTitle={unnamed.title}
        onSave={(name) => void getState().saveSqlTab(unnamed.id, name)}
        onClose={() => setUnnamed(undefined)}
      />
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
