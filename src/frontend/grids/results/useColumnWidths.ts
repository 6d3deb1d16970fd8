/*
 * Keeps the widths of a grid's columns in state and the user's own in storage. Widths start from
 * the saved ones, with estimates from the contents for the rest. The ref isResized tells whether
 * the user has set a width: it guards the delayed save, and it stops new rows from replacing that
 * width. The ref shown holds the last columns, rows and key, so that the layout effect can tell
 * what changed.
 */
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { measureTextPx } from '@/frontend/common/measureTextPx'
import {
  loadSavedWidthsForKey,
  persistWidthsForKey,
  removePersistedWidthsForKey,
} from '@/frontend/grids/savedColumnWidths'
import type { ResultSet } from '@/shared/data/queryResult'
import { estimateAutoColumnWidths, measureColumnAutoFitWidth } from '@/shared/grid/widths/estimateColumnWidth'
import { type ColumnWidths, clampResultColumnWidth } from '@/shared/grid/widths/resultColumnWidths'

const SAVE_PAUSE_MS = 140
const MEASURE = { measureText: measureTextPx }

type Contents = Pick<ResultSet, 'columns' | 'rows'>

const openingWidths = ({ columns, rows }: Contents, storageKey: string | undefined): ColumnWidths => {
  const saved = loadSavedWidthsForKey(storageKey)
  const estimates = estimateAutoColumnWidths(columns, rows, MEASURE)
  // Goes by the estimates, so a saved width for a column that is no longer there is dropped.
  return new Map([...estimates].map(([name, width]) => [name, saved?.get(name) ?? width]))
}

/** The widths of one list of columns: the user's own where there are any, else as wide as the contents. */
export const useColumnWidths = ({ columns, rows }: Contents, storageKey: string | undefined) => {
  const [widths, setWidths] = useState(() => openingWidths({ columns, rows }, storageKey))
  const isResized = useRef(false)
  const shown = useRef({ columns, rows, storageKey })

  useLayoutEffect(() => {
    const before = shown.current
    shown.current = { columns, rows, storageKey }
    const hasNewKey = before.storageKey !== storageKey
    // The effect also runs after each resize, since it depends on widths, and ends here.
    if (!hasNewKey && before.columns === columns && before.rows === rows) return
    // A tab that is saved as a query keeps the widths it has.
    if (hasNewKey && !loadSavedWidthsForKey(storageKey)) persistWidthsForKey(storageKey, widths)
    else if (hasNewKey || !isResized.current) {
      // These widths come from storage or estimates, so they needn't be saved until the next
      // resize.
      isResized.current = false
      setWidths(openingWidths({ columns, rows }, storageKey))
    }
  }, [columns, rows, storageKey, widths])

  const save = useEffectEvent(() => {
    if (isResized.current) persistWidthsForKey(storageKey, widths)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change of them begins another pause
  useEffect(() => {
    // A drag sets many widths in a row, and only the last is written, 140 ms after it.
    const timer = setTimeout(save, SAVE_PAUSE_MS)
    return () => clearTimeout(timer)
  }, [widths, storageKey])
  // Unmounting clears the timer, so a width still waiting is saved here.
  useEffect(() => () => save(), [])

  const resize = (name: string, width: number) => {
    isResized.current = true
    setWidths((previous) => new Map(previous).set(name, clampResultColumnWidth(width)))
  }
  return {
    widths,
    resize,
    // Counts as a resize, so the fitted width is saved and kept when new rows come.
    autoFit: (name: string) => {
      const column = columns.find((other) => other.name === name)
      if (column) resize(name, measureColumnAutoFitWidth(column, rows, MEASURE))
    },
    handleResetWidths: () => {
      // Without this, the save that follows the new widths would write them back under the key
      // just removed.
      isResized.current = false
      removePersistedWidthsForKey(storageKey)
      setWidths(estimateAutoColumnWidths(columns, rows, MEASURE))
    },
  }
}
