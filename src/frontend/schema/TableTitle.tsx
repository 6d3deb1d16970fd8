import { useEffect, useRef } from 'react'
import type { TableSubView } from '@/frontend/state/workbench/tabs/workspaceTab'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { SegmentedControl } from '@/frontend/ui/SegmentedControl'
import { Truncate } from '@/frontend/ui/Truncate'
import type { CatalogTable } from '@/shared/data/schemaCatalog'

const options = [
  { value: 'data', label: 'Data' },
  { value: 'schema', label: 'Schema' },
] as const

interface SubViewSwitchProps {
  tableFullName: string
  shown: TableSubView
}

/** The switch was just used, so the switch of the next view takes the focus. */
let passesFocus = false

const SubViewSwitch = ({ tableFullName, shown }: SubViewSwitchProps) => {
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

/**
 * Begins the toolbar of a table's rows and that of its structure, whose other buttons take less than 37 rem: so the
 * switch between the two stays where it was pressed.
 */
export const TableTitle = ({ table, shown }: { table: CatalogTable | null; shown: TableSubView }) => (
  <>
    {/* The tab names it, too. */}
    <h1 className="min-w-0 @max-[660px]:max-w-[40%] max-w-[calc(100%-37rem)] select-text font-semibold text-lg @max-md:sr-only">
      <Truncate>{table?.fullName ?? 'Data Grid'}</Truncate>
    </h1>
    {table && <SubViewSwitch tableFullName={table.fullName} shown={shown} />}
  </>
)
