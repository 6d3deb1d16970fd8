import { useEffect, useRef, useState } from 'react'
import { copyText } from '@/frontend/ui/clipboard/copyText'

const NOTICE_MS = 1500

/** Copies a text and says so for a moment, with the given words. */
export const useCopiedNotice = () => {
  const [notice, setNotice] = useState<string>()
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const copy = async (text: string, label: string) => {
    if (!(await copyText(text))) return
    clearTimeout(timer.current)
    setNotice(label)
    timer.current = setTimeout(() => setNotice(undefined), NOTICE_MS)
  }
  return { notice, copy }
}
