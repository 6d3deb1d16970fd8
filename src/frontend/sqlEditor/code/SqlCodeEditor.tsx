import { useEffect, useRef } from 'react'
import { mountSqlEditor } from './mountSqlEditor'

export const SqlCodeEditor = () => {
  const parent = useRef<HTMLDivElement>(null)
  useEffect(() => (parent.current ? mountSqlEditor(parent.current) : undefined), [])
  // What is typed lays out the text anew, and nothing around it.
  return <div ref={parent} className="h-full contain-strict" />
}
