/*
 * Picks the rows to draw for the scroll position and gives them their places. It passes row
 * heights, keys and the kept row to useRowWindow, and uses that hook's scrolling to jump to a
 * section or to move the focus.
 */
import { type RefObject, useCallback, useEffect, useState } from 'react'
import { flushSync } from 'react-dom'
import { useExplorerStore } from '@/frontend/explorer/explorerStore'
import { prefersStill } from '@/frontend/ui/prefersStill'
import { useRowWindow } from '@/frontend/ui/useRowWindow'
import type { ExplorerRow } from './explorerRow'

const ROW = 26

/**
 * A heading below the first row has extra height as a gap: 26 + 17 = 43 where it starts a block,
 * 26 + 6 = 32 inside one.
 */
const heightOf = (row: ExplorerRow | undefined, at: number): number => {
  if (row?.kind !== 'section' || at === 0) return ROW
  return ROW + (row.startsBlock ? 17 : 6)
}

/** Only what is in sight is drawn, and the row that has the focus, so that the keys go on working. */
export const useShownRows = (scroller: RefObject<HTMLElement | null>, rows: readonly ExplorerRow[]) => {
  const [keptKey, setKeptKey] = useState<string>()
  // The row is remembered by key, not index, so it stays the same row when others are added or
  // removed above it.
  const kept = keptKey === undefined ? -1 : rows.findIndex(({ key }) => key === keptKey)
  const { height, shownRows, scrollToRow } = useRowWindow(scroller, {
    count: rows.length,
    rowHeight: (at) => heightOf(rows[at], at),
    rowKey: useCallback((at: number) => rows[at]?.key ?? at, [rows]),
    keptRow: kept,
  })

  const sectionToShow = useExplorerStore((state) => state.sectionToShow)
  useEffect(() => {
    // If the section has no row yet, the request stays in the store, and the effect tries again
    // when the rows change.
    const at = sectionToShow ? rows.findIndex(({ key }) => key === `section:${sectionToShow}`) : -1
    if (at < 0) return
    const frame = requestAnimationFrame(() => {
      scrollToRow(at, { align: 'start', behavior: prefersStill() ? 'auto' : 'smooth' })
      useExplorerStore.setState({ sectionToShow: null })
    })
    return () => cancelAnimationFrame(frame)
  }, [sectionToShow, rows, scrollToRow])

  const keepRow = (at: number) => setKeptKey(rows[at]?.key)
  return {
    height,
    shownRows: shownRows.flatMap(({ index, end }) => {
      // The gap lies above a heading: one that ends at 69 with a height of 43 is drawn at 69 - 26
      // = 43. An index past the end of the rows is dropped.
      const row = rows[index]
      return row ? [{ row, at: index, top: end - ROW }] : []
    }),
    keepRow,
    // The order matters: flushSync draws the kept row first, since the query below can't find a
    // row that isn't in the document. preventScroll leaves the scrolling to scrollToRow.
    focusRow: (at: number) => {
      flushSync(() => keepRow(at))
      scrollToRow(at)
      scroller.current
        ?.querySelector<HTMLElement>(`[data-row="${at}"] [data-roving]`)
        ?.focus({ preventScroll: true })
    },
  }
}
