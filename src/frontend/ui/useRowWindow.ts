import { defaultRangeExtractor, type Range, useVirtualizer } from '@tanstack/react-virtual'
import type { RefObject } from 'react'

interface RowWindowOptions {
  count: number
  rowHeight: (at: number) => number
  /** For rows of different heights. Pass a new function to have all heights read again. */
  rowKey?: (at: number) => string | number
  /** A row that is drawn even when out of sight: the focused one, so that the keys go on working. */
  keptRow?: number
}

/** The rows of a long list that are in sight, and a few beyond both edges. */
export const useRowWindow = (
  scroller: RefObject<HTMLElement | null>,
  { count, rowHeight, rowKey, keptRow = -1 }: RowWindowOptions,
) => {
  const virtualizer = useVirtualizer({
    count,
    getScrollElement: () => scroller.current,
    estimateSize: rowHeight,
    ...(rowKey && { getItemKey: rowKey }),
    rangeExtractor: (range: Range) => {
      const shown = defaultRangeExtractor(range)
      return keptRow < 0 || shown.includes(keptRow) ? shown : [...shown, keptRow].sort((a, b) => a - b)
    },
    overscan: 4,
  })
  return {
    height: virtualizer.getTotalSize(),
    /** Each with its `index`, and its `start` and `end` in pixels. */
    shownRows: virtualizer.getVirtualItems(),
    scrollToRow: virtualizer.scrollToIndex,
  }
}
