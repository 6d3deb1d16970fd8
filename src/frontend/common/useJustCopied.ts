import { useEffect, useRef, useState } from 'react'

const COPIED_MS = 1800

/** The flag is true for a moment after each call of the function. */
export const useJustCopied = (): [boolean, () => void] => {
  const [copied, setCopied] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const markCopied = () => {
    clearTimeout(timer.current)
    setCopied(true)
    timer.current = setTimeout(() => setCopied(false), COPIED_MS)
  }
  return [copied, markCopied]
}
