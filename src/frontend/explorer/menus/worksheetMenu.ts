import { Copy, FileSpreadsheet, Pencil, Trash2 } from 'lucide-react'
import { deleteExplorerWorksheet } from '@/frontend/explorer/actions/deleteSavedItem'
import { startRename } from '@/frontend/explorer/explorerStore'
import { useWorkbenchStore } from '@/frontend/state/workbench/workbenchStore'
import type { MenuEntries } from '@/frontend/ui/overlay/menuEntry'
import type { WorksheetSummary } from '@/shared/worksheets/worksheetSummary'

export const worksheetMenu = (worksheet: WorksheetSummary): MenuEntries => {
  const { openSavedWorksheet, duplicateSavedWorksheet } = useWorkbenchStore.getState()
  const { id } = worksheet
  return [
    { icon: FileSpreadsheet, label: 'Open', onSelect: () => void openSavedWorksheet(worksheet) },
    { icon: Copy, label: 'Duplicate', onSelect: () => void duplicateSavedWorksheet(id) },
    { icon: Pencil, label: 'Rename…', shortcut: 'F2', onSelect: () => startRename('worksheet', worksheet) },
    { kind: 'separator' },
    { icon: Trash2, label: 'Delete', danger: true, onSelect: () => void deleteExplorerWorksheet(worksheet) },
  ]
}
