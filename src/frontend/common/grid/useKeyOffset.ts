import { useLayoutEffect, useRef } from 'react'

/**
 * Subtract this from a row's index to get its key and place. After a short scroll, rows keep their elements.
 * After a long jump, new rows reuse the old elements, which costs half as much as new ones. The offset is
 * even, so that each element keeps its stripe and needs no new styles.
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
