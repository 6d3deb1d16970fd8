import { defaultRangeExtractor, type Range, useVirtualizer } from '@tanstack/react-virtual'
import type { RefObject } from 'react'

interface RowWindowOptions {
  count: number
  rowHeight: (at: number) => number
  /** Where heights differ: heights are asked for again whenever this is another function. */
  rowKey?: (at: number) => string | number
  /** Drawn also when out of sight, as a row with the focus must be for the keys to go on working. */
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
