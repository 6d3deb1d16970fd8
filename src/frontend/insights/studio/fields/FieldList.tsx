import { type KeyboardEvent, type ReactNode, useCallback, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { cx } from '@/frontend/ui/cx'
import { roving } from '@/frontend/ui/roving'
import { useRowWindow } from '@/frontend/ui/useRowWindow'

export interface FieldListRow {
  key: string
  height: number
  draw: () => ReactNode
}

interface FieldListProps {
  rows: FieldListRow[]
  takesFocus?: boolean
  className: string
}

/** A table can have a thousand columns: only the rows in sight are drawn, and the one that was last touched. */
export const FieldList = ({ rows, takesFocus, className }: FieldListProps) => {
  const scroller = useRef<HTMLDivElement>(null)
  const [keptKey, setKeptKey] = useState<string>()
  const { height, shownRows } = useRowWindow(scroller, {
    count: rows.length,
    rowHeight: (at) => rows[at]?.height ?? 0,
    rowKey: useCallback((at: number) => rows[at]?.key ?? at, [rows]),
    keptRow: rows.findIndex(({ key }) => key === keptKey),
  })
  // The rows come only once the list has been measured.
  const isDrawn = shownRows.length > 0
  useEffect(() => {
    if (takesFocus && isDrawn) scroller.current?.querySelector<HTMLElement>('[data-roving]')?.focus()
  }, [takesFocus, isDrawn])
  /** The row has to be there before the focus can go to it. */
  const drawEnd = ({ key }: KeyboardEvent) => {
    if (key === 'Home' || key === 'End') flushSync(() => setKeptKey(rows.at(key === 'Home' ? 0 : -1)?.key))
  }
  return (
    <div ref={scroller} className={cx('min-h-0 overflow-y-auto', className)}>
      <ul className="relative" style={{ height }} onKeyDownCapture={drawEnd} {...roving('vertical')}>
        {shownRows.map(({ index, start }) => {
          const row = rows[index]
          return (
            row && (
              <li
                key={row.key}
                style={{ top: start }}
                className="absolute inset-x-0"
                onFocus={() => setKeptKey(row.key)}
              >
                {row.draw()}
              </li>
            )
          )
        })}
      </ul>
    </div>
  )
}
