import { useLayoutEffect, useRef, useState } from 'react'

/**
 * The size of an element, followed while it is shown. A hidden one keeps the size it had, and so does one that
 * changes by no more than `slack` pixels.
 */
export const useSize = (slack = 0) => {
  const ref = useRef<HTMLDivElement>(null)
  const [size, setSize] = useState({ width: 0, height: 0 })
  useLayoutEffect(() => {
    const element = ref.current
    if (!element) return
    const measure = () => {
      const { clientWidth: width, clientHeight: height } = element
      if (height === 0) return
      setSize((held) =>
        Math.max(Math.abs(width - held.width), Math.abs(height - held.height)) > slack
          ? { width, height }
          : held,
      )
    }
    // The observer first reports after the first paint.
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [slack])
  return { ref, ...size }
}
