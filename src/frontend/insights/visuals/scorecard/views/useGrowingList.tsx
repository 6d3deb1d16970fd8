import { useState } from 'react'

const STEP = 60

/** A list that is drawn only as far as it has been scrolled. `end` belongs behind its last item. */
export const useGrowingList = (length: number) => {
  const [limit, setLimit] = useState(STEP)
  const watch = (element: HTMLDivElement) => {
    const observer = new IntersectionObserver(([entry]) => entry?.isIntersecting && setLimit(limit + STEP))
    observer.observe(element)
    return () => observer.disconnect()
  }
  return { limit, end: length > limit && <div ref={watch} className="pointer-events-none -mt-96 h-96" /> }
}
