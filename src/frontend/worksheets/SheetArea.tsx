/*
 * Places the worksheet grid together with the formula picker's panel, the context menu and the
 * dialog for a new calculated column. A click in the grid yields a menu model, and the menu can in
 * turn set `newColumnAt`, which opens the dialog for that column. Menu and dialog are each open
 * while their state is defined.
 */
import { useState } from 'react'
import { ContextMenu } from '@/frontend/ui/overlay/ContextMenu'
import { Dialog } from '@/frontend/ui/overlay/Dialog'
import type { Point } from '@/frontend/ui/overlay/place'
import { addCalculatedColumn } from './actions/modeling'
import { CalculatedColumnForm, newCalculatedColumn } from './CalculatedColumnForm'
import type { GridSpot } from './grid/gridLayout'
import { openGridMenu, type WorksheetMenuModel } from './grid/gridMenu'
import { WorksheetGrid } from './grid/WorksheetGrid'
import { useFormulaPicker } from './picker/useFormulaPicker'
import { useScene, useWorksheet } from './worksheetContext'

const CalculatedColumnDialog = ({ targetCol, onClose }: { targetCol: number; onClose: () => void }) => {
  const { id } = useWorksheet()
  const sheet = useScene((scene) => scene.sheet)
  // The initializer runs once per opening, so later changes to the sheet don't overwrite what the
  // user has typed.
  const [column, setColumn] = useState(() => newCalculatedColumn(sheet))
  const add = () => {
    // If the column can't be added, the dialog stays open with its input.
    if (addCalculatedColumn(id, column, targetCol)) onClose()
  }
  return (
    <Dialog
      size="sm"
      title="Insert Calculated Column"
      submit={{ label: 'Add & Fill Down', run: add }}
      onClose={onClose}
    >
      <CalculatedColumnForm headerLabel="Column Header" column={column} onChange={setColumn} />
    </Dialog>
  )
}

/** The grid, with what opens over it. */
export const SheetArea = () => {
  const { id, focusSheet } = useWorksheet()
  const [menu, setMenu] = useState<WorksheetMenuModel & { at: Point }>()
  const [newColumnAt, setNewColumnAt] = useState<number>()
  const picker = useFormulaPicker()

  const handleOpenContextMenu = (spot: GridSpot, at: Point) => {
    // Nothing else here sets a column number, so the dialog opens by way of this callback.
    const model = openGridMenu(id, spot, setNewColumnAt)
    // The menu gives the focus back to where it was.
    focusSheet()
    // Without a model the state becomes undefined, which also closes a menu that was open.
    setMenu(model && { ...model, at })
  }

  return (
    <div className="relative flex min-h-0 flex-1">
      <WorksheetGrid onPick={picker.onPick} onOpenMenu={handleOpenContextMenu} />
      {picker.panel}
      {menu && <ContextMenu {...menu} onClose={() => setMenu(undefined)} />}
      {newColumnAt !== undefined && (
        <CalculatedColumnDialog targetCol={newColumnAt} onClose={() => setNewColumnAt(undefined)} />
      )}
    </div>
  )
}
