import type { GridQueryTransform } from '@/shared/grid/gridQueryTransform'
import { hasActiveFilter } from './resultsView'

const TYPING_PAUSE_MS = 320

/**
 * Tells the host what the user sorts and filters by, once there is a change of the user's own: a new sort at once,
 * a filter when the typing pauses.
 */
export const createTransformReport = (
  initial: GridQueryTransform,
  send: (transform: GridQueryTransform) => void,
) => {
  let current = initial
  let isChanged = false
  let seenSorting = '[]'
  let timer: ReturnType<typeof setTimeout> | undefined

  const stop = () => clearTimeout(timer)
  const flush = () => {
    stop()
    if (isChanged) send(current)
  }
  return {
    update: (next: GridQueryTransform) => {
      isChanged ||=
        next.sorting !== current.sorting ||
        next.columnFilters !== current.columnFilters ||
        next.globalFilter !== current.globalFilter
      current = next
      if (!isChanged) return
      const sorting = JSON.stringify(next.sorting)
      const isSorted = sorting !== seenSorting
      seenSorting = sorting
      stop()
      if (isSorted || !hasActiveFilter(next)) flush()
      else timer = setTimeout(flush, TYPING_PAUSE_MS)
    },
    /** Does not wait for the pause. */
    flush,
    stop,
  }
}
