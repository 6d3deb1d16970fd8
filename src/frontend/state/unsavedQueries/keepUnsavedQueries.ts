import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { holdsUnsavedText } from '@/frontend/state/workbench/sql/sqlTab'
import { holdsUnsavedQuery } from '@/frontend/state/workbench/wizard/replaceWizardQuery'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { extractErrorMessage } from '@/shared/errorMessage'
import { collectUnsavedQueries } from './collectUnsavedQueries'

/** When the program crashes, at most this much typing is lost. */
const PAUSE_MS = 1000

const windowId = crypto.randomUUID()
let kept = '[]'
/** The user has been told, and isn't again after every change. */
let isFailing = false

export const keepNow = async (): Promise<void> => {
  const queries = collectUnsavedQueries(useWorkbenchStore.getState(), windowId)
  const text = JSON.stringify(queries)
  if (text === kept) return
  kept = text
  try {
    await workbench.unsavedQueries.keep(windowId, queries)
    isFailing = false
  } catch (error) {
    kept = ''
    if (!isFailing) showToast(`Could not keep your unsaved queries\n${extractErrorMessage(error)}`, 'error')
    isFailing = true
  }
}

const listUnsaved = (state: WorkbenchState): string[] => [
  ...state.sqlTabs.filter(holdsUnsavedText).map(({ id }) => id),
  ...(holdsUnsavedQuery(state) ? ['wizard'] : []),
]

/** From now on the back end has a copy of every query that isn't saved yet. */
export const keepUnsavedQueries = () => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const unsubscribe = useWorkbenchStore.subscribe((state, before) => {
    const unsaved = listUnsaved(state)
    // What was saved or discarded must not be offered again, even if the window closes now.
    if (listUnsaved(before).some((id) => !unsaved.includes(id))) void keepNow()
    timer ??= setTimeout(() => {
      timer = undefined
      void keepNow()
    }, PAUSE_MS)
  })
  return () => {
    clearTimeout(timer)
    unsubscribe()
  }
}
