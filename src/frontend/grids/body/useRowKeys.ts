import { useRef } from 'react'

/**
 * The keys of the rows in view. A row keeps its elements while it is seen. After a jump the new rows take over the
 * elements of the old ones, which costs half as much as making new ones.
 */
export const useRowKeys = (first: number, end: number): ((position: number) => number) => {
  const seen = useRef({ first, shift: 0 })
  const { current: before } = seen
  const isJump = Math.abs(first - before.first) > (end - first) / 2
  const shift = isJump ? first - before.first + before.shift : before.shift
  seen.current = { first, shift }
  return (position) => position - shift
}
