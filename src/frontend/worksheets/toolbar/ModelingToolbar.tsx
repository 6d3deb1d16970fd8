/*
 * Lays out the worksheet's modeling commands as one toolbar: undo and redo, formats, row, column
 * and sort menus, freezing and the formula picker. Handlers pass the worksheet's id to actions,
 * and what the buttons show is read back from the scene, so the toolbar holds no state of its own.
 * It has to be rendered inside a WorksheetContext whose workbook is open, as the hooks throw
 * otherwise.
 */
import {
  ArrowDownAZ,
  ArrowDownToLine,
  ArrowDownZA,
  ArrowUpDown,
  Plus,
  Redo2,
  Snowflake,
  Trash2,
  Undo2,
} from 'lucide-react'
import { Button } from '@/frontend/ui/Button'
import { IconButton } from '@/frontend/ui/IconButton'
import { Menu } from '@/frontend/ui/overlay/Menu'
import { Tooltip } from '@/frontend/ui/overlay/Tooltip'
import { shortcutText } from '@/frontend/ui/shortcut'
import { Toolbar, ToolbarDivider, ToolbarGroup, ToolbarSpacer } from '@/frontend/ui/Toolbar'
import { toggleFormulaPicker } from '@/frontend/worksheets/actions/editing'
import { redo, undo } from '@/frontend/worksheets/actions/mutateWorkbook'
import { sortActiveColumn } from '@/frontend/worksheets/actions/sorting'
import { deleteRow, insertRow, toggleFreezeRow } from '@/frontend/worksheets/actions/structure'
import { FxIcon } from '@/frontend/worksheets/formulaSigns'
import { keepFocus, useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { ColumnMenu } from './ColumnMenu'
import { FormatTools } from './FormatTools'

export const ModelingToolbar = () => {
  const { id } = useWorksheet()
  // Selects a yes or no and not the stack itself, so a second undo step on top of the first leaves
  // the selected value as it was.
  const canUndo = useScene(({ session }) => session.undoStack.length > 0)
  const canRedo = useScene(({ session }) => session.redoStack.length > 0)
  // Zero means that nothing is frozen. The button then reads "Freeze R1", because 0 falls back to
  // 1; with two frozen rows it reads "Freeze R2" and is shown as pressed.
  const frozenRows = useScene(({ sheet }) => sheet.frozenRows)
  // The picker can be closed from elsewhere, so its button takes both its look and its
  // aria-expanded from the session.
  const isPickerOpen = useScene(({ session }) => session.isFormulaPickerOpen)
  // Preventing the default of a mouse press stops the browser from moving the focus to the button,
  // while the click still fires. Without it a press on Bold would take the focus out of the cell's
  // field or the formula bar.
  return (
    <Toolbar aria-label="Modeling" size="small" wraps className="@container" onMouseDown={keepFocus}>
      <ToolbarGroup>
        <IconButton
          icon={Undo2}
          label="Undo"
          tooltip={`Undo (${shortcutText('CmdOrCtrl+Z')})`}
          disabled={!canUndo}
          onClick={() => undo(id)}
        />
        <IconButton
          icon={Redo2}
          label="Redo"
          tooltip={`Redo (${shortcutText('CmdOrCtrl+Shift+Z')})`}
          disabled={!canRedo}
          onClick={() => redo(id)}
        />
      </ToolbarGroup>
      <ToolbarDivider />
      <FormatTools />
      <ToolbarDivider />
      <ToolbarGroup>
        <Menu
          trigger={
            <Tooltip text="Row actions (Insert / Delete Row)">
              <Button variant="quiet" icon={Plus}>
                Row
              </Button>
            </Tooltip>
          }
          entries={[
            { icon: ArrowDownToLine, label: 'Insert Row Below', onSelect: () => insertRow(id) },
            { icon: Trash2, label: 'Delete Active Row', danger: true, onSelect: () => deleteRow(id) },
          ]}
        />
        <ColumnMenu />
        <Menu
          trigger={
            <Tooltip text="Sort active column">
              <Button variant="quiet" icon={ArrowUpDown} iconWhen="medium">
                Sort
              </Button>
            </Tooltip>
          }
          entries={[
            { icon: ArrowDownAZ, label: 'Sort A → Z', onSelect: () => sortActiveColumn(id, 'asc') },
            { icon: ArrowDownZA, label: 'Sort Z → A', onSelect: () => sortActiveColumn(id, 'desc') },
          ]}
        />
        <Tooltip text={frozenRows > 0 ? 'Unfreeze top row' : 'Freeze header row 1'}>
          <Button
            variant={frozenRows > 0 ? 'soft' : 'quiet'}
            icon={Snowflake}
            iconWhen="medium"
            aria-pressed={frozenRows > 0}
            onClick={() => toggleFreezeRow(id)}
          >
            Freeze R{frozenRows || 1}
          </Button>
        </Tooltip>
      </ToolbarGroup>
      <ToolbarSpacer />
      <Tooltip text="Open Guided Common Formula Picker (⇧F3)">
        <Button
          variant={isPickerOpen ? 'primary' : 'soft'}
          icon={FxIcon}
          iconWhen="compact"
          aria-expanded={isPickerOpen}
          onClick={() => toggleFormulaPicker(id)}
        >
          Insert Formula
        </Button>
      </Tooltip>
    </Toolbar>
  )
}
