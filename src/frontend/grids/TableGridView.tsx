import { useState } from 'react'
import { useRoleStore } from '@/frontend/roles/roleStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import { TablePageView } from './table/TablePageView'

/** The rows of the open table, a page at a time. Editing mode goes along from table to table. */
export const TableGridView = () => {
  const shownTable = useWorkbenchStore(
    ({ gridTable, selectedTable }) => (gridTable ?? selectedTable)?.fullName,
  )
  const isAllowed = useRoleStore((state) => state.capabilities.allowInlineCellEditing)
  const [isOn, setOn] = useState(false)
  if (isOn && !isAllowed) setOn(false)
  return <TablePageView key={shownTable} mode={{ isAllowed, isOn, setOn }} />
}
