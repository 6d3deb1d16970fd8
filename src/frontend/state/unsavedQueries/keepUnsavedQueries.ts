import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
import { holdsUnsavedText } from '@/frontend/state/workbench/sql/sqlTab'
import { holdsUnsavedQuery } from '@/frontend/state/workbench/wizard/replaceWizardQuery'
import type { WorkbenchState } from '@/frontend/state/workbench/workbenchState'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { extractErrorMessage } from '@/shared/errorMessage'
import { isSameData } from '@/shared/isSameData'
import type { UnsavedQuery } from '@/shared/queries/unsavedQuery'
import { collectUnsavedQueries } from './collectUnsavedQueries'

/** When the program crashes, at most this much typing is lost. */
const PAUSE_MS = 1000

const windowId = crypto.randomUUID()
/** What the back end has; null where that isn't certain. Only differences are sent: a text may be long. */
const kept = new Map<string, UnsavedQuery | null>()
/** The user has been told, and isn't again after every change. */
let isFailing = false

export const keepNow = async (): Promise<void> => {
  const queries = collectUnsavedQueries(useWorkbenchStore.getState(), windowId)
  const changed = queries.filter((query) => !isSameData(query, kept.get(query.id)))
  const gone = [...kept.keys()].filter((id) => !queries.some((query) => query.id === id))
  if (changed.length + gone.length === 0) return
  for (const query of changed) kept.set(query.id, query)
  for (const id of gone) kept.delete(id)
  try {
    await workbench.unsavedQueries.keep(windowId, changed, gone)
    isFailing = false
  } catch (error) {
    for (const id of [...changed.map((query) => query.id), ...gone]) kept.set(id, null)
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
