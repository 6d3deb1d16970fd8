import { useEffect, useRef } from 'react'
import { mountSqlEditor } from './mountSqlEditor'

export const SqlCodeEditor = () => {
  const parent = useRef<HTMLDivElement>(null)
  useEffect(() => (parent.current ? mountSqlEditor(parent.current) : undefined), [])
  return <div ref={parent} className="h-full" />
}
