import { showToast } from '@/frontend/shell/toasts'
import { workbench } from '@/frontend/shell/workbench'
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

/** From now on the back end has a copy of every query that isn't saved yet. */
export const keepUnsavedQueries = () => {
  let timer: ReturnType<typeof setTimeout> | undefined
  const unsubscribe = useWorkbenchStore.subscribe(() => {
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
