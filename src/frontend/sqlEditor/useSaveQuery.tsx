import { useEffect, useEffectEvent, useState } from 'react'
import { savedQueryIdFor } from '@/frontend/state/workbench/sqlTabList'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { isModalOpen } from '@/frontend/ui/overlay/layers'
import { SaveQueryDialog } from './SaveQueryDialog'
import { shownSqlTab } from './shownSqlTab'

const { getState } = useWorkbenchStore

const isSaveKey = ({ key, ctrlKey, metaKey, shiftKey, altKey }: KeyboardEvent): boolean =>
  key.toLowerCase() === 's' && (ctrlKey || metaKey) && !shiftKey && !altKey

/** A query that has been saved before goes on under its name; any other asks for one. */
export const useSaveQuery = () => {
  const [unnamedTabId, setUnnamedTabId] = useState<string>()

  const save = () => {
    const { activeConnectionId, saveSqlTab, ...state } = getState()
    const tab = shownSqlTab(state)
    if (!activeConnectionId) return
    if (savedQueryIdFor(tab, tab.connectionId ?? activeConnectionId)) void saveSqlTab(tab.id)
    else setUnnamedTabId(tab.id)
  }

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!isSaveKey(event)) return
    event.preventDefault()
    if (!event.repeat && !isModalOpen()) save()
  })
  useEffect(() => {
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [])

  return {
    save,
    saveDialog: unnamedTabId && (
      <SaveQueryDialog tabId={unnamedTabId} onClose={() => setUnnamedTabId(undefined)} />
    ),
  }
}
