/*
 * Inserts or deletes a column from a toolbar menu, and collects the definition of a calculated
 * column in a dialog that hangs from the same button. The dialog needs two pieces of state, an
 * anchor element and a draft column, and shows while both are set. Submitting hands the draft to
 * the modeling action, whose result decides whether the dialog closes and the focus returns to the
 * sheet.
 */
import { ArrowRightToLine, Plus, Trash2 } from 'lucide-react'
import { useRef, useState } from 'react'
import { Button } from '@/frontend/ui/Button'
import { Floating } from '@/frontend/ui/overlay/Floating'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { addCalculatedColumn, type CalculatedColumn } from '@/frontend/worksheets/actions/modeling'
import { findScene } from '@/frontend/worksheets/actions/scene'
import { deleteColumn, insertColumn } from '@/frontend/worksheets/actions/structure'
import { CalculatedColumnForm, newCalculatedColumn } from '@/frontend/worksheets/CalculatedColumnForm'
import { WarmCalculator } from '@/frontend/worksheets/formulaSigns'
import { useWorksheet } from '@/frontend/worksheets/worksheetContext'

/** The toolbar's "Col": its menu, and in the menu's place the form for a calculated column. */
export const ColumnMenu = () => {
  const { id, focusSheet } = useWorksheet()
  const button = useRef<HTMLButtonElement>(null)
  const [anchor, setAnchor] = useState<Element | null>(null)
  // Closing clears the anchor and leaves this alone, so a definition that was cancelled or added
  // is there again when the dialog is next opened.
  const [column, setColumn] = useState<CalculatedColumn | null>(null)
  const close = () => setAnchor(null)
  return (
    <>
      <Menu
        trigger={
          <Tooltip text="Column actions (Insert Blank or Calculated Column)">
            <Button ref={button} variant="quiet" icon={Plus} menu onClick={close}>
              Col
            </Button>
          </Tooltip>
        }
        entries={[
          { icon: ArrowRightToLine, label: 'Insert Blank Column', onSelect: () => insertColumn(id) },
          {
            icon: WarmCalculator,
            label: 'Add Calculated Column…',
            onSelect: () => {
              const scene = findScene(id)
              // The sheet shapes a new draft just when there is none yet. Without a scene and
              // without an earlier draft the column stays null, and the dialog stays shut although
              // the anchor is set.
              if (scene) setColumn(column ?? newCalculatedColumn(scene.sheet))
              setAnchor(button.current)
            },
          },
          { kind: 'separator' },
          { icon: Trash2, label: 'Delete Active Column', danger: true, onSelect: () => deleteColumn(id) },
        ]}
      />
      {anchor && column && (
        <Floating
          role="dialog"
          aria-label="Add Calculated Column"
          anchor={anchor}
          className="w-72 p-3"
          onDismiss={close}
        >
          <form
            className="grid gap-3"
            onSubmit={(event) => {
              // Otherwise the browser would submit the form itself and load a page.
              event.preventDefault()
              // A refused column keeps the dialog open with what was entered.
              if (!addCalculatedColumn(id, column)) return
              close()
              focusSheet()
            }}
          >
            <strong className="font-semibold">Add Calculated Column</strong>
            <CalculatedColumnForm headerLabel="Header Name" column={column} onChange={setColumn} />
            <div className="flex justify-end gap-2 pt-1">
              <Button onClick={close}>Cancel</Button>
              <Button type="submit" variant="primary">
                Add & Fill Down
              </Button>
            </div>
          </form>
        </Floating>
      )}
    </>
  )
}
