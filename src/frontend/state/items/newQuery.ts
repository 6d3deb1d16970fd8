import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { currentSource } from './currentSource'

/** In the SQL editor, or on the visual canvas where the role has no editor. */
export const handleNewSavedQueryAction = (): void => {
  const { showSqlEditor, showBrackwell } = currentSource().capabilities
  const { createSqlTab, setActiveView } = useWorkbenchStore.getState()
  if (showSqlEditor) createSqlTab()
  else if (showBrackwell) setActiveView('wizard')
}
