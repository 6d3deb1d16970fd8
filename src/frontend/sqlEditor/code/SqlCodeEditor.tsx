import { useEffect, useRef } from 'react'
import { mountSqlEditor } from './mountSqlEditor'

export const SqlCodeEditor = () => {
  const parent = useRef<HTMLDivElement>(null)
  useEffect(() => (parent.current ? mountSqlEditor(parent.current) : undefined), [])
  // Typing changes the layout of this element only, not of the page around it.
  return <div ref={parent} className="h-full contain-strict" />
}
