/*
 * Holds the time in state and renews it every 60 seconds from mounting, not on the full minute.
 */
import { useEffect, useState } from 'react'

/** The time, renewed each minute. */
export const useMinute = (): Date => {
  const [now, setNow] = useState(() => new Date())
  useEffect(() => {
    const timer = setInterval(() => setNow(new Date()), 60_000)
    return () => clearInterval(timer)
  }, [])
  return now
}
