import { useEffect, useRef } from 'react'
import type { TableSubView } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'

const options = [
  { value: 'data', label: 'Data' },
  { value: 'schema', label: 'Schema' },
] as const

interface SubViewSwitchProps {
  tableFullName: string
  shown: TableSubView
}

/** The switch was used a moment ago: the one of the next view goes on with the focus. */
let passesFocus = false

/** Turns a table's tab between its rows and its structure. Both views have it at the same place. */
export const SubViewSwitch = ({ tableFullName, shown }: SubViewSwitchProps) => {
  const ref = useRef<HTMLDivElement>(null)
  const setTableTabSubView = useWorkbenchStore((state) => state.setTableTabSubView)
  useEffect(() => {
    if (passesFocus) ref.current?.querySelector<HTMLElement>(':checked')?.focus()
    passesFocus = false
  }, [])
  return (
    <div ref={ref} className="flex">
      <SegmentedControl
        aria-label="Table view"
        options={options}
        value={shown}
        onChange={(subView) => {
          passesFocus = true
          setTableTabSubView(tableFullName, subView)
        }}
      />
    </div>
  )
}
