/*
 * Saves the shown SQL tab, by a call or by the shortcut. A tab that already has a saved query for
 * its connection is saved at once; for any other, its id goes into state, which keeps the dialog
 * open until it is closed.
 */
import { useState } from 'react'
import { useShortcut } from '@/frontend/shell/menu/useShortcut'
import { shownSqlTab } from '@/frontend/state/workbench/sql/shownSqlTab'
import { savedQueryIdFor } from '@/frontend/state/workbench/sql/sqlTabList'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { SaveQueryDialog } from './SaveQueryDialog'

const { getState } = useWorkbenchStore

/** A query that has been saved before goes on under its name; any other asks for one. */
export const useSaveQuery = () => {
  // An id rather than a flag, so the dialog stays with its tab when another comes into view.
  const [unnamedTabId, setUnnamedTabId] = useState<string>()

  const triggerSave = () => {
    const { activeConnectionId, saveSqlTab } = getState()
    const tab = shownSqlTab(getState())
    const connectionId = tab.connectionId ?? activeConnectionId
    if (!connectionId) return
    if (savedQueryIdFor(tab, connectionId)) void saveSqlTab(tab.id)
    else setUnnamedTabId(tab.id)
  }

  useShortcut('CmdOrCtrl+S', triggerSave)

  return {
    triggerSave,
    saveDialog: unnamedTabId && (
      <SaveQueryDialog tabId={unnamedTabId} onClose={() => setUnnamedTabId(undefined)} />
    ),
  }
}
