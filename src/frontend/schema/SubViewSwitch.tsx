import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { TableSubView } from '@/frontend/state/workbench/workspaceTab'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'

const options = [
  { value: 'data', label: 'Data' },
  { value: 'schema', label: 'Schema' },
] as const

interface SubViewSwitchProps {
  tableFullName: string
  shown: TableSubView
}

/** Turns a table's tab between its rows and its structure. Both views have it at the same place. */
export const SubViewSwitch = ({ tableFullName, shown }: SubViewSwitchProps) => {
  const setTableTabSubView = useWorkbenchStore((state) => state.setTableTabSubView)
  return (
    <SegmentedControl
      aria-label="Table view"
      options={options}
      value={shown}
      onChange={(subView) => setTableTabSubView(tableFullName, subView)}
    />
  )
}
