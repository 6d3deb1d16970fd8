import { useLayoutEffect, useRef } from 'react'

/**
 * What to take from a row's index for its key and its place. After a short scroll rows keep their elements; after a
 * leap the new rows take over those of the old, which costs half as much as making them anew. It is even, so that an
 * element keeps its stripe too, and none is styled again.
 */
export const useKeyOffset = (firstRow: number, rowCount: number): number => {
  const drawn = useRef({ firstRow, offset: 0 })
  const leap = firstRow - drawn.current.firstRow
  const offset = drawn.current.offset + (Math.abs(leap) > rowCount / 2 ? leap - (leap % 2) : 0)
  useLayoutEffect(() => {
    drawn.current = { firstRow, offset }
  })
  return offset
}
