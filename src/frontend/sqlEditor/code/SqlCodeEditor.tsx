import { useLayoutEffect, useRef } from 'react'
import { mountSqlEditor } from './mountSqlEditor'

export const SqlCodeEditor = () => {
  const parent = useRef<HTMLDivElement>(null)
  // Before anything else is typed: the text that was begun while the code was loading has just gone.
  useLayoutEffect(() => (parent.current ? mountSqlEditor(parent.current) : undefined), [])
  // Typing changes the layout of this element only, not of the page around it.
  return <div ref={parent} className="h-full contain-strict" />
}
