/*
 * Builds the menu entries for one worksheet: open, duplicate and rename, then delete behind a
 * separator. The entries close over the worksheet and the workbench store's actions, so nothing
 * happens until one is chosen.
 */
import { Copy, FileSpreadsheet, Pencil } from 'lucide-react'
import { startRename } from '@/frontend/explorer/explorerStore'
import { deleteEntry } from '@/frontend/state/items/mayDelete'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

export const worksheetMenu = (worksheet: WorksheetSummary): MenuEntries => {
  // getState reads the actions without subscribing, so this can run in an event handler, outside
  // any component.
  const { openSavedWorksheet, duplicateSavedWorksheet, deleteSavedWorksheet } = useWorkbenchStore.getState()
  const { id, isDraft } = worksheet
  return [
    { icon: FileSpreadsheet, label: 'Open', onSelect: () => void openSavedWorksheet(worksheet) },
    { icon: Copy, label: 'Duplicate', onSelect: () => void duplicateSavedWorksheet(id) },
    { icon: Pencil, label: 'Rename…', shortcut: 'F2', onSelect: () => startRename('worksheet', worksheet) },
    { kind: 'separator' },
    deleteEntry({ kind: 'worksheet', worksheet }, () => void deleteSavedWorksheet(id, isDraft)),
  ]
}
