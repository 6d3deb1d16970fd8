/*
 * Shows the workbook's sheets as tabs, with a button to add one and the quick stats at the end.
 * The sheets and the shown one come from the store, and the actions change them there; only the
 * tab being renamed is local state. Choosing or adding a sheet hands the focus back to the grid,
 * so that typing goes on there.
 */
import { Copy, Pencil, Plus, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { IconButton } from '@/frontend/ui/IconButton'
import { useContextMenu } from '@/frontend/ui/overlay/ContextMenu'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import { RenameField } from '@/frontend/ui/RenameField'
import { Tab } from '@/frontend/ui/Tab'
import { TabStrip } from '@/frontend/ui/TabStrip'
import {
  addSheet,
  deleteSheet,
  duplicateSheet,
  renameSheet,
  selectSheet,
} from '@/frontend/worksheets/actions/sheets'
import { keepFocus, useScene, useWorksheet } from '@/frontend/worksheets/worksheetContext'
import { isFormulaText } from '@/shared/worksheets/cellInput'
import { QuickStats } from './QuickStats'

export const SheetTabBar = () => {
  const { id, focusSheet } = useWorksheet()
  const sheets = useScene(({ workbook }) => workbook.sheets)
  const shownId = useScene(({ sheet }) => sheet.id)
  // Holds on every sheet while a formula is being edited, since the edit belongs to the session
  // and not to the shown sheet. It only changes the tooltip of the tabs.
  const isEditingFormula = useScene(({ session }) => isFormulaText(session.editing?.draftText ?? ''))
  // The sheet whose tab is replaced by a text field, or undefined. Keeping one id means that at
  // most one tab is renamed at a time.
  const [renamedId, setRenamedId] = useState<string>()
  const menu = useContextMenu()

  const show = (sheetId: string) => {
    selectSheet(id, sheetId)
    focusSheet()
  }

  // Built when the menu is opened. For the only sheet the last entry is `false`, so a workbook
  // can't lose its last sheet from here.
  const menuOf = (sheetId: string): MenuEntries => [
    { icon: Pencil, label: 'Rename', onSelect: () => setRenamedId(sheetId) },
    { icon: Copy, label: 'Duplicate Sheet', onSelect: () => duplicateSheet(id, sheetId) },
    { kind: 'separator' },
    sheets.length > 1 && {
      icon: Trash2,
      label: 'Delete Sheet',
      danger: true,
      onSelect: () => deleteSheet(id, sheetId),
    },
  ]

  return (
    <>
      <TabStrip
        aria-label="Sheets"
        edge="bottom"
        actions={
          <IconButton
            icon={Plus}
            label="Add new sheet"
            size="small"
            data-once
            onClick={() => {
              addSheet(id)
              focusSheet()
            }}
          />
        }
        end={<QuickStats />}
      >
        {sheets.map(({ id: sheetId, name }) =>
          sheetId === renamedId ? (
            <RenameField
              key={sheetId}
              aria-label="Sheet name"
              name={name}
              className="mx-1 h-6 min-w-20 shrink-0 self-center"
              onRename={(typed) => renameSheet(id, sheetId, typed)}
              onEnd={(byKey) => {
                setRenamedId(undefined)
                // After a key the grid takes the focus back. If the field ended in another way,
                // such as a click elsewhere, the focus is left alone.
                if (byKey) focusSheet()
              }}
            />
          ) : (
            <Tab
              key={sheetId}
              title={name}
              tooltip={
                isEditingFormula
                  ? `Switch to '${name}' to reference cells`
                  : `${name} (double-click to rename, right-click for options)`
              }
              selected={sheetId === shownId}
              onMouseDown={(event) => {
                // The primary button switches on press, before the click; `onClick` also serves
                // activation without a mouse press. Other buttons don't switch, so a right-click
                // opens the menu of a sheet without showing it.
                keepFocus(event)
                if (event.button === 0) show(sheetId)
              }}
              onClick={() => show(sheetId)}
              onDoubleClick={() => setRenamedId(sheetId)}
              onContextMenu={(event) => menu.open(event, menuOf(sheetId))}
            />
          ),
        )}
      </TabStrip>
      {menu.view}
    </>
  )
}
